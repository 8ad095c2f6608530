import type { Callbacks } from './protocol.ts'

/** An object of the Java layer that expressions reach by name. */
export class ManagedBeanDefinition {
  beanName: string
  fqnClassname: string
  scope: string
  props: ManagedPropertyDefinition[]

  constructor(name: string, type: string, scope: string, props: ManagedPropertyDefinition[]) {
    this.beanName = name
    this.fqnClassname = type
    this.scope = scope
    this.props = props
  }

  getBeanName(): string {
    return this.beanName
  }

  getBeanClass(): string {
    return this.fqnClassname
  }

  getScope(): string {
    return this.scope
  }

  getManagedProperties(): ManagedPropertyDefinition[] {
    return this.props
  }
}

/** A property that is set when its bean is made. */
export class ManagedPropertyDefinition {
  name: string
  type: string
  value: unknown

  constructor(name: string, type: string, value: unknown) {
    this.name = name
    this.type = type
    this.value = value
  }

  getBeanName(): string {
    return this.name
  }

  getType(): string {
    return this.type
  }

  getValue(): unknown {
    return this.value
  }
}

/** Gives the Java layer the whole set of definitions that now apply. */
export function setBeanDefinitions(
  _definitions: ManagedBeanDefinition | ManagedBeanDefinition[],
  _success: Callbacks,
  _failed: Callbacks,
): void {
  throw new Error('not built yet')
}

import { level } from '../core/logging.ts'
import { asList, type Callbacks, callAll, callbackList } from './callbacks.ts'
import { isJavaAvailable } from './channel.ts'
import { invokeMethod } from './java-layer.ts'
import { logMessage } from './log.ts'
import { type ChannelRequest, MODEL } from './protocol.ts'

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

/** A property that is set when its bean is created. */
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

/** Replaces all bean definitions of the Java layer. Without a Java layer, only an empty list succeeds. */
export function setBeanDefinitions(
  definitions: ManagedBeanDefinition | ManagedBeanDefinition[],
  success: Callbacks<ChannelRequest | null>,
  failed: Callbacks<ChannelRequest>,
): void {
  const list = asList(definitions)
  if (!isJavaAvailable()) {
    if (list.length === 0) {
      callAll(callbackList(success), null, null)
      return
    }
    const operation = 'tavo.qv.internal.mb.setBeanDefinitions'
    logMessage(level.SEVERE, operation, 'MSG_ERROR_MNGD_BEANS_NOT_SUPPORTED')
  }
  invokeMethod(MODEL, 'setBeanDefinitions', list, success, failed)
}

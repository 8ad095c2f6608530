import type { Container } from '#container'
import { showPage } from '../../page/test-support.ts'
import './index.ts'

/** What stands behind a control under test: its value, and the changes that its listener has heard of. */
export class Form {
  value: unknown
  items: unknown
  /** Where the form is shown. */
  container?: Container
  readonly changes: { oldValue: unknown; newValue: unknown }[] = []

  constructor({ value, items = null }: { value: unknown; items?: unknown }) {
    this.value = value
    this.items = items
  }

  listen({ oldValue, newValue }: { oldValue: unknown; newValue: unknown }): void {
    this.changes.push({ oldValue, newValue })
  }
}

let count = 0

/** Shows one select on the form, and answers with its element. The form's items follow those given here. */
export async function showSelect(tag: string, form: Form, attributes = '', items = ''): Promise<HTMLElement> {
  // A name of its own, as the cache still holds the last form.
  const name = `form${++count}`
  form.container = await showPage(
    `<zov:${tag} label="Size" value="#{${name}.value}" valueChangeListener="#{${name}.listen}" ${attributes}>
      ${items}<zov:selectItems value="#{${name}.items}"/>
    </zov:${tag}>`,
    { beans: { [name]: form } },
  )
  return document.querySelector<HTMLElement>('.field')!
}

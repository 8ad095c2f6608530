import type { Container } from '#container'
import { showPage } from '../../page/test-support.ts'
import './index.ts'

/** The model of a control under test: its value and items, and the changes that its listener was notified of. */
export class Form {
  value: unknown
  items: unknown
  /** The container of the page that shows the form. */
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

/** Shows a select for the form, and returns its element. The items of the form follow those that are passed here. */
export async function showSelect(tag: string, form: Form, attributes = '', items = ''): Promise<HTMLElement> {
  // Uses a new name each time, since the cache still contains the last form.
  const name = `form${++count}`
  form.container = await showPage(
    `<zov:${tag} label="Size" value="#{${name}.value}" valueChangeListener="#{${name}.listen}" ${attributes}>
      ${items}<zov:selectItems value="#{${name}.items}"/>
    </zov:${tag}>`,
    { beans: { [name]: form } },
  )
  return document.querySelector<HTMLElement>('.field')!
}

import { expect, test, vi } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import './index.ts'

test.for(['selectOneChoice', 'selectManyChoice'])(
  '%s keeps its open list when the model sends the same items again',
  async tag => {
    removeVariable('shop')
    const items = [{ label: 'Tea', value: 'T' }]
    const container = await showPage(
      `<zov:${tag} label="#{shop.title}" value="#{shop.drink}"><zov:selectItems value="#{shop.items}"/></zov:${tag}>`,
      { beans: { shop: { title: 'Drink', drink: null, items } } },
    )
    const find = () => document.querySelector('select')!
    const before = find()
    container.push({ variableChanges: { 'shop.items': items, 'shop.title': 'Drinks' } })
    await vi.waitFor(() => expect(document.querySelector('label')!.textContent).toBe('Drinks'))
    expect(find()).toBe(before)
    container.push({ variableChanges: { 'shop.items': [...items, { label: 'Milk', value: 'M' }] } })
    await vi.waitFor(() => expect(find().options).toHaveLength(2))
  },
)

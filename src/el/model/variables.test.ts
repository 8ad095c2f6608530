import { expect, test } from 'vitest'
import { JavaScriptVariables } from './variables.ts'

test('a path has one alias, which replaces only whole names', () => {
  const variables = new JavaScriptVariables()
  const row = "list.providers['a.b']"
  expect(variables.addCompressedReference(row)).toBe('_0')
  expect(variables.addCompressedReference('list')).toBe('_1')
  expect(variables.addCompressedReference(row)).toBe('_0')
  expect(variables.getWeakReference(`${row}.name`)).toBe('_0.name')
  expect(variables.getWeakReference(`${row}[0]`)).toBe('_0[0]')
  expect(variables.getWeakReference(row)).toBe('_0')
  expect(variables.getWeakReference('list.size')).toBe('_1.size')
  expect(variables.getWeakReference('listing.size')).toBeUndefined()
})

test('the name of a removed alias is used for another path', () => {
  const variables = new JavaScriptVariables()
  for (const path of ['a', 'b']) variables.addCompressedReference(path)
  variables.removeCompressedReference('a')
  expect(variables.resolveWeakReference('_0')).toBeUndefined()
  expect(['c', 'd'].map(path => variables.addCompressedReference(path))).toEqual(['_0', '_2'])
})

test('all aliases are cleared together, even those set by a script, and other variables stay', () => {
  const variables = new JavaScriptVariables()
  variables.setVariable('plain', null)
  variables.setVariable('own', { '.weakref': 'a.b' })
  variables.addCompressedReference('a.c')
  expect(variables.getWeakReference('a.b.x')).toBe('own.x')
  variables.setVariable('own', 1)
  expect(variables.getWeakReference('a.b.x')).toBeUndefined()
  variables.setVariable('own', { '.weakref': 'a.b' })
  variables.clearWeakReferences()
  expect(['plain', 'own', '_0'].map(name => variables.resolveVariable(name))).toEqual([
    null,
    undefined,
    undefined,
  ])
  expect(variables.addCompressedReference('a.d')).toBe('_0')
})

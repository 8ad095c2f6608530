import { expect, test } from 'vitest'
import { JavaScriptContext } from './context.ts'

test('scopes that exist before the first use of the resolvers are kept, and the others are created', () => {
  const context = new JavaScriptContext()
  const scope = context.setVariable('applicationScope', { configuration: {} })
  context.getELResolver()
  const variables = context.getVariableMapper()
  expect(variables.resolveVariable('applicationScope')).toBe(scope)
  expect(variables.resolveVariable('deviceScope')).toEqual({ device: {}, hardware: { screen: {} } })
})

test('only an alias before the first dot is expanded', () => {
  const context = new JavaScriptContext()
  const alias = context.addCompressedReference("rows.providers['a']")
  const texts = [alias, `${alias}.name`, `${alias}[0]`, `.${alias}`, 'rows.name']
  expect(texts.map(text => context.uncompressReference(text))).toEqual([
    "rows.providers['a']",
    "rows.providers['a'].name",
    ...texts.slice(2),
  ])
})

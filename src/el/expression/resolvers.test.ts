import { beforeEach, expect, test, vi } from 'vitest'
import { JavaScriptContext } from '../model/context.ts'
import { addVariable, context, TreeNode, TreeNodeIterator } from '../model/index.ts'
import type { CompositeELResolver } from './composite-resolver.ts'
import { ArrayELResolver, MapELResolver, RootPropertyELResolver } from './general-resolvers.ts'
import { evaluate } from './parser.ts'
import { createResolverChain } from './resolver-chain.ts'
import { JavaScriptExpressionFactory } from './value-expression.ts'

let model: any

beforeEach(() => {
  model = {
    '.type': 'TreeBindings',
    id: 'bindings.people',
    treeNodeBindings: {
      keys: ['k.1', 'k.2'],
      providers: { 'k.1': { name: 'Ann', age: 42, Bindings: 'own' } },
      columnBindings: { name: { label: 'Name' } },
    },
  }
  context.clearWeakReferences()
  addVariable('bindings', { people: { collectionModel: model } })
  addVariable('row', new TreeNode(model, 0))
  addVariable('uncached', new TreeNode(model, 1))
})

const write = (text: string, value: unknown) =>
  new JavaScriptExpressionFactory().createValueExpression(context, text).setValue(context, value)

test.each([
  ['#{row.name}', 'Ann'],
  ["#{row['name']} #{row['bindings']['name'].label}", 'Ann Name'],
  ['#{row.rowKey} #{row.ROWKEY}', 'k.1 k.1'],
  ['#{row.dataProvider.age}', 42],
  ['#{row.Bindings}', 'own'],
  ['#{row.bindings.age.inputValue}', 42],
  ['#{row.bindings.name.label}', 'Name'],
  ['#{row.index}', 0],
  ['#{uncached.rowKey}', 'k.2'],
  ['#{bindings.people.collectionModel.id}', 'bindings.people'],
])('%s is %j', (text, value) => {
  expect(evaluate(context, text)).toBe(value)
})

test.each([
  '#{row.missing}',
  '#{row.bindings.missing.inputValue}',
  '#{row.bindings.age.label}',
  '#{row.bindings.name.bindings.x.inputValue}',
  '#{uncached.name}',
  "#{uncached['name']}",
  '#{uncached.dataProvider}',
  '#{bindings.people.collectionModel.missing}',
])('%s is left to the Java layer', text => {
  expect(() => evaluate(context, text)).toThrow(
    expect.objectContaining({ name: 'PropertyNotFoundException' }),
  )
})

test('a row is written through its bindings, its variable and its alias', () => {
  write('#{row.bindings.age.inputValue}', 7)
  expect(evaluate(context, '#{row.age}')).toBe(7)
  write('#{row.name}', 'Bea')
  write('#{row.bindings.name.label}', 'First name')
  const alias = new TreeNode(model, 0).getAlias(true)
  expect(evaluate(context, `#{${alias}.name}`)).toBe('Bea')
  write(`#{${alias}.name}`, 'Cy')
  expect(model.treeNodeBindings.providers).toEqual({ 'k.1': { name: 'Cy', age: 7, Bindings: 'own' } })
  expect(model.treeNodeBindings.columnBindings.name.label).toBe('First name')
  expect(() => write('#{uncached.name}', 'lost')).toThrow()
})

test('reading the alias of a row that is not cached does not make it look cached', () => {
  const alias = new TreeNode(model, 1).getAlias(true)
  expect(() => evaluate(context, `#{${alias}}`)).toThrow()
  expect(() => evaluate(context, `#{${alias}.name}`)).toThrow()
  expect(Object.keys(model.treeNodeBindings.providers)).toEqual(['k.1'])
})

test('a collection model gives a new iterator each time, which cannot be replaced', () => {
  const read = () => evaluate(context, '#{bindings.people.collectionModel.iterator}')
  expect(read()).toBeInstanceOf(TreeNodeIterator)
  expect(read()).not.toBe(read())
  expect(() => write('#{bindings.people.collectionModel.iterator}', null)).toThrow('resolver is read-only')
  expect(() => write('#{bindings.people.collectionModel.other}', null)).toThrow(
    'not a AttributeBindings object',
  )
  write('#{bindings.people.collectionModel.id}', 'bindings.other')
  expect(model.id).toBe('bindings.other')
})

test.each([
  [['a', 'b'], 1, 'b'],
  [['a', 'b'], '1', 'b'],
  [['a', 'b'], 'length', 2],
  [['a', 'b'], 2, undefined],
  [['a', 'b'], '01', undefined],
  [{ a: null }, 'a', null],
  [{ a: 1 }, 'toString', undefined],
  ['text', 'length', undefined],
])('in %j, the property %j is %j', (base, property, value) => {
  const chain = createResolverChain()
  const get = () => chain.getValue(context, base, property)
  if (value === undefined) expect(get).toThrow(expect.objectContaining({ name: 'PropertyNotFoundException' }))
  else expect(get()).toBe(value)
})

test('the bindings of a plain record are the record itself', () => {
  const chain = createResolverChain()
  const record = { bindings: null, name: 'Ann' }
  expect(chain.getValue(context, record, 'bindings')).toBe(record)
  expect(chain.getValue(context, { bindings: 1 }, 'bindings')).toBe(1)
})

test('types and writability are reported for every base that a resolver handles', () => {
  const chain = createResolverChain()
  const types = [{ a: 1 }, [true], 'text'].map(base => chain.getType(context, base, 'a'))
  expect(types).toEqual(['number', 'undefined', null])
  expect([chain.isReadOnly(context, {}, 'a'), chain.isReadOnly(context, 'text', 'a')]).toEqual([false, false])
  expect(chain.getType(context, new TreeNode(model, 0), 'bindings')).toBe('undefined')
  expect([[], {}, null].map(base => chain.getCommonPropertyType(context, base))).toEqual([
    'number',
    'object',
    'string',
  ])
  expect(() => chain.getFeatureDescriptors()).toThrow('getCommonPropertyType')
  expect(() => chain.setValue(context, 'text', 'a', 1)).toThrow(
    expect.objectContaining({ name: 'PropertyNotWritableException' }),
  )
})

test('a resolver requires a context, and refuses to write when it is read-only', () => {
  const resolvers = [ArrayELResolver, MapELResolver, RootPropertyELResolver].map(
    Resolver => new Resolver(true),
  )
  resolvers.forEach((resolver, index) => {
    const base = [[], {}, null][index]
    expect(() => resolver.getValue(null as any, base, 'a')).toThrow('context is null')
    expect(() => resolver.setValue(context, base, '0', 1)).toThrow('resolver is read-only')
  })
})

test('only temporary resolvers can be removed', () => {
  const own = new JavaScriptContext(createResolverChain())
  const chain = own.getELResolver() as CompositeELResolver
  const temporary = [1, 2, 3].map(value => {
    const resolver = new RootPropertyELResolver()
    vi.spyOn(resolver, 'getValue').mockImplementation((context, _base, property) => {
      context.setPropertyResolved(property === `answer${value}`)
      return value
    })
    return resolver
  })
  for (const resolver of temporary) chain.registerELResolver(resolver)
  expect(evaluate(own, '#{answer2}')).toBe(2)
  chain.unregisterELResolver(temporary[1]!)
  expect(() => evaluate(own, '#{answer2}')).toThrow()
  expect(evaluate(own, '#{answer1 + answer3}')).toBe(4)
  expect(() => chain.unregisterELResolver(chain.resolvers[0]!)).toThrow(
    'can not remove a non-temporary resolver.',
  )
  expect(() => chain.add(null as any)).toThrow('resolver can not be null')
})

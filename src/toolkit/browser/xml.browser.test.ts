import { expect, test, vi } from 'vitest'
import { KroDomXmlParser } from './xml.ts'

const parse = (xml: string) => new KroDomXmlParser().parse(xml)

test('a node gives access to its elements, texts and attributes', () => {
  const root = parse('<Root xmlns:x="urn:x" a="1" b="" x:c="3">a<b>x<!-- no --></b><![CDATA[c]]></Root>')!
  const names = (nodes: { getName(): string | undefined }[]) => nodes.map(node => node.getName())
  expect(root.getName()).toBe('Root')
  expect(names(root.getChildNodes())).toEqual(['b'])
  expect(names(root.getAllChildNodes())).toEqual(['#text', 'b', '#cdata-section'])
  expect(root.getAllChildNodes()[0]!.getNodeValue()).toBe('a')
  expect([root.getNodeValue(), root.getTextContent()]).toEqual([undefined, 'axc'])
  expect(root.getAttributes()).toEqual([
    { name: 'xmlns:x', value: 'urn:x' },
    { name: 'a', value: '1' },
    { name: 'x:c', value: '3' },
  ])
  expect(['b', 'x:c', 'missing'].map(name => root.getAttribute(name))).toEqual(['', '3', undefined])
  expect([root.getChild(1), root.getChild(-1), root.getFirstChild()!.getFirstChild()]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

test('the search by name covers every depth, but not the root', () => {
  const root = parse('<a id="0"><a id="1"><b/><a id="2"/></a><a id="3"/></a>')!
  expect(root.getElementsByTagName('a').map(node => node.getAttribute('id'))).toEqual(['1', '2', '3'])
})

test('malformed text returns no node', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(parse('<a><b></a>')).toBeUndefined()
  expect(parse('')).toBeUndefined()
  expect(error).toHaveBeenCalledTimes(2)
  expect(parse('<parsererror/>')!.getName()).toBe('parsererror')
})

import { beforeEach, expect, test } from 'vitest'
import { KroDomXmlParser } from '../../browser/xml.ts'
import {
  type KroGradientFill,
  KroLinearGradientFill,
  KroPatternFill,
  KroRadialGradientFill,
  KroSolidFill,
} from '../../draw/fills.ts'
import type { KroSolidStroke } from '../../draw/strokes.ts'
import { KroRectangle } from '../../draw/values.ts'
import { KroContainer, type KroShape } from '../container.ts'
import { KroPath, KroPolygon } from '../shapes.ts'
import { testContext } from '../test-back-end.ts'
import { type KroMarkerDef, KroMarkerDefElem } from './definitions.ts'
import { KroMarkerUtils } from './templates.ts'

let context: ReturnType<typeof testContext>['context']

beforeEach(() => {
  ;({ context } = testContext())
})

function define(attributes: string, parts: string): KroMarkerDef {
  const xml = new KroDomXmlParser().parse(`<markerDef ${attributes}>${parts}</markerDef>`)
  return KroMarkerUtils.createMarkerDef(context, xml!)
}

const template = (id: string) => KroMarkerUtils.getCustomMarkerInfo(context, id)

test('a single path is the template itself, with the box that the definition declares', () => {
  define('id="pin" dw="10" dh="20"', '<p d="M0,0 L5,5"/>')
  const pin = template('pin') as KroPath
  expect(pin).toBeInstanceOf(KroPath)
  expect([pin.getId(), pin.getCmds(), pin._dim]).toEqual([
    'custompin',
    'M0,0 L5,5',
    new KroRectangle(0, 0, 10, 20),
  ])
})

test('several parts are put in a container, without the gradients', () => {
  define('id="pin"', '<fillDef><g id="a" c="red,blue"/></fillDef><p d="M0,0" fg="a"/><p d="M1,1"/><x/>')
  const pin = template('pin')!
  expect(pin).toBeInstanceOf(KroContainer)
  expect(pin._getChildren()!.map(part => part.getId())).toEqual(['pin_1', 'pin_2'])
  const fill = (pin.getChildAt(0) as KroShape).getFill() as KroGradientFill
  expect(fill.getColors()).toEqual(['red', 'blue'])
})

test('the first template with an id is kept, and a definition that draws nothing has none', () => {
  define('id="pin"', '<x/>')
  expect(template('pin')).toBeUndefined()
  define('id="pin"', '<p d="M0,0"/>')
  const first = template('pin')
  expect(define('id="pin" note="new"', '<p d="M9,9"/>').getProperty('note')).toBe('new')
  expect(template('pin')).toBe(first)
  KroMarkerUtils.clearCached(context)
  expect(template('pin')).toBeUndefined()
})

test.each([
  ['lw="0" bc="red"', 'red 1'],
  ['lw="2px"', 'black 2'],
  ['', undefined],
])('the border of a part with %s is %s', (attributes, expected) => {
  define('id="pin"', `<p d="M0,0" ${attributes}/>`)
  const stroke = (template('pin') as KroShape).getStroke() as KroSolidStroke | undefined
  expect(stroke && `${stroke.getColor()} ${stroke.getWidth()}`).toBe(expected)
})

test.each([
  ['fp="lC" fg="a" fc="red"', new KroPatternFill('lC', 'red')],
  ['fc="red"', new KroSolidFill('red')],
  ['fg="unknown"', new KroLinearGradientFill(0, ['#000', '#fff'])],
  ['fg="a"', new KroLinearGradientFill(-135, ['red', 'blue'], undefined, [0.2, 1], [0, 0, 9, 9])],
  ['fg="b"', new KroRadialGradientFill(['red'], undefined, undefined, 1, 0, 6)],
])('the fill of a part with %s', (attributes, expected) => {
  const gradients = `
    <g id="a" c="red,blue" p="0.2,1" b="0,0,9,9" dir="gdD45"/>
    <g id="b" c="red" dir="gdR" cx="1" r="0" rx="4" ry="6"/>`
  define('id="pin"', `<p d="M0,0" ${attributes}/>${gradients}`)
  const fill = (template('pin')!.getChildAt(0) as KroShape).getFill()!
  expect({ ...fill }).toEqual({ ...expected, _locked: true })
})

test('other shapes are created from lists of numbers', () => {
  const part = new KroMarkerDefElem()
  part.setPoints([1, 2, 3, 4])
  expect(KroMarkerUtils.createPolygoneMarker(context, part, 'p')).toBeInstanceOf(KroPolygon)
  expect(KroMarkerUtils.createRectMarker(context, part, 'r').getHeight()).toBe(4)
  part.setClosureType('PIE')
  part.setAngles([0, 90])
  const arc = KroMarkerUtils.createCircleMarker(context, part, 'a', 'o')
  expect('getAngleExtent' in arc && [arc.getAngleExtent(), arc.getRy()]).toEqual([90, 4])
})

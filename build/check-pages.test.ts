import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import resources from '../src/components/zov-resources.json' with { type: 'json' }
import { KroBlackBoxAnimationHandler } from '../src/toolkit/animation/effects/named-transitions.ts'
import { findMistakes } from './check-pages.ts'
import { readTagList } from './tag-list.ts'

const tags = readTagList(readFileSync('TAGS.md', 'utf8'))

const configuration = `
  <tavoc-mobile-config>
    <view id="first"><page>/pages/first.xml</page></view>
    <view id="second"><page>pages/second.xml</page></view>
    <control-flow-rule>
      <from-activity-id>first</from-activity-id>
      <control-flow-case><from-outcome>next</from-outcome><to-activity-id>second</to-activity-id></control-flow-case>
    </control-flow-rule>
    <control-flow-rule>
      <from-activity-id>*</from-activity-id>
      <control-flow-case><from-outcome>help</from-outcome><to-activity-id>first</to-activity-id></control-flow-case>
    </control-flow-rule>
  </tavoc-mobile-config>`

const SCHEMA =
  'xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xsi:schemaLocation="urn:quorix:tavoqv:zov zov.xsd"'
const pageOf = (content: string) =>
  `\uFEFF<?xml version="1.0"?><zov:view xmlns:zov="urn:quorix:tavoqv:zov" ${SCHEMA}>\n${content}</zov:view>`

const check = (content: string, page = 'second') =>
  findMistakes(
    {
      'pages/first.xml': pageOf(''),
      'pages/second.xml': pageOf(''),
      [`pages/${page}.xml`]: pageOf(content),
      'tavoc-mobile-config.xml': configuration,
    },
    tags,
  )

test.each([
  ['<zov:outputTxt value="A"/>', '2: there is no tag zov:outputTxt'],
  ['<zov:outputText\nvalue="A"\nlable="B"/>', '4: zov:outputText has no attribute "lable"'],
  ['<zov:popup autoDismiss="yes"/>', '2: autoDismiss of zov:popup cannot be "yes", but false, true'],
  ['<zov:outputText value="Nuts & bolts"/>', '2: "&" has to be written as "&amp;"'],
  [
    '<zov:outputText value="#{nuts bolts}"/>',
    '2: EL Parsing Error: unexpected variable found -- [column 12] #{nuts bolts}',
  ],
  ['\n<zov:outputText value="Nuts&nbsp;"/>', '3: entity not found:&nbsp;'],
  [
    '<krom:pieChart xmlns:krom="urn:quorix:tavoqv:krom"><krom:pieDataItem value="5"/></krom:pieChart>',
    '2: krom:pieDataItem has to be in the facet "dataStamp"',
  ],
  [
    '<krom:chart xmlns:krom="urn:quorix:tavoqv:crom"/>',
    '2: no tags have the namespace urn:quorix:tavoqv:crom',
  ],
  [
    '<zov:validationGroup id="a"><zov:commandLink/><zov:validationBehavior group="a"/></zov:validationGroup>',
    '2: zov:validationBehavior has no effect in zov:validationGroup',
  ],
  [
    '<zov:panelPage><zov:outputText value="#{a.b}"/><zov:convertNumber/></zov:panelPage>',
    '2: zov:convertNumber has no effect in zov:panelPage',
  ],
  ['<zov:commandButton action="next"/>', '2: no rule of a task flow follows the outcome "next" here'],
  [
    '<zov:validationGroup id="a"/><zov:commandLink><zov:validationBehavior group="b"/></zov:commandLink>',
    '2: no validation group has the id "b"',
  ],
  [
    '<zov:popup id="a"/>\n<zov:commandLink id="b"><zov:showPopupBehavior popupId="b"/></zov:commandLink>',
    '3: no popup has the id "b"',
  ],
])('reports the mistake in a page with %s', (content, mistake) => {
  expect(check(content)).toEqual([`pages/second.xml:${mistake}`])
})

test('reports where a page stops being well-formed XML', () => {
  expect(check('<zov:popup>').join()).toMatch(/^pages\/second.xml:2: .*zov:popup/)
})

test('reports what a task flow refers to and the feature lacks', () => {
  const call = `
    <task-flow-call id="choose">
      <task-flow-reference><document>/flows/choose.xml</document><id>choose</id></task-flow-reference>
      <return-value><name>chosn</name></return-value>
    </task-flow-call>
    <task-flow-call id="lose">
      <task-flow-reference><document>flows/choose.xml</document><id>lose</id></task-flow-reference>
    </task-flow-call>
    <task-flow-call id="find">
      <task-flow-reference><document>flows/unused.xml</document><id>unused</id></task-flow-reference>
      <dynamic-task-flow-reference>#{shop.flow}</dynamic-task-flow-reference>
    </task-flow-call>
    <method-call id="ask"><method><!-- #{shop.tell( -->#{shop.ask(}</method></method-call>
    <view id="third"><page>/pages/thrid.xml</page></view>`
  const flow = `
    <task-flow-definition id="choose">
      <default-activity>chose</default-activity>
      <return-value-definition><name>chosen</name></return-value-definition>
      <control-flow-rule><from-activity-id>chose</from-activity-id></control-flow-rule>
    </task-flow-definition>`
  const files = {
    'tavoc-mobile-config.xml': `<tavoc-mobile-config>${call}</tavoc-mobile-config>`,
    'flows/choose.xml': flow,
  }
  expect(findMistakes(files, tags)).toEqual([
    expect.stringMatching(/^tavoc-mobile-config.xml:13: EL Parsing Error: .*shop.ask/),
    'tavoc-mobile-config.xml: "chosn" is none of the return values of /flows/choose.xml#choose',
    'tavoc-mobile-config.xml: there is no task flow flows/choose.xml#lose',
    'tavoc-mobile-config.xml: there is no page /pages/thrid.xml',
    'flows/choose.xml: the default activity "chose" does not exist',
    'flows/choose.xml: a rule speaks of "chose", and no activity has this id',
  ])
})

test('accepts everything that pages may contain', () => {
  const content = `
    <!-- <zov:outputTxt/> --><zov:verbatim><![CDATA[<p class="a">A</p>]]></zov:verbatim>
    <zov:commandButton action="help"/><zov:commandButton action="__back"/><zov:commandButton action="#{a.b}"/>
    <zov:popup id="a"/><zov:listItem><zov:closePopupBehavior popupId="a"/></zov:listItem>`
  expect(check(content)).toEqual([])
  // No task flow shows this page.
  expect(check(content, 'third')).toEqual([])
})

test('the tag list has every tag that a script implements', () => {
  const prefixes = { zov: resources['urn:quorix:tavoqv:zov'], krom: resources['urn:quorix:tavoqv:krom'] }
  const served = Object.entries(prefixes).flatMap(([prefix, names]) =>
    Object.keys(names).flatMap(name => (name === '*' ? [] : `${prefix}:${name}`)),
  )
  expect(served.filter(name => !tags.has(name))).toEqual([])
})

test('the tag list has every transition, and pages may use them', () => {
  const names = Object.values(KroBlackBoxAnimationHandler).filter(value => typeof value === 'string')
  const listed = tags.get('krom:thematicMap')!.get('animationOnDisplay')!
  expect(listed.toSorted()).toEqual(['none', ...names].sort())
  const namespace = 'xmlns:krom="urn:quorix:tavoqv:krom"'
  const content = `
    <krom:areaDataLayer ${namespace} animationOnDataChange="zoom"/>
    <krom:barChart ${namespace} animationOnDisplay="zoom"/><krom:ledGauge ${namespace} animationOnDisplay="zoom"/>`
  expect(check(content)).toEqual([])
})

test('reports invalid expressions without the texts that tests load', async () => {
  vi.resetModules()
  const checker = await import('./check-pages.ts')
  const page = pageOf('<zov:outputText value="#{price > }"/>')
  expect(checker.findMistakes({ 'pages/first.xml': page }, tags)).toEqual([
    expect.stringContaining('EL Parsing Error'),
  ])
})

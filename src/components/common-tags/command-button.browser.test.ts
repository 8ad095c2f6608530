import { expect, test } from 'vitest'
import { showPage } from '../../page/test-support.ts'
import './publish.ts'

test.for([
  ['text="Back" action="__back"', ['zov-commandButton-back']],
  ['text="Back" action="__back" styleClass="zov-commandButton-normal"', []],
  ['text="Back" action="#{shop.back}"', []],
  ['icon="plus"', ['zov-iconPosition-leading', 'zov-label-no-text']],
  ['text="More" icon="plus" iconPosition="trailing"', ['zov-iconPosition-trailing']],
])('a button with %s', async ([attributes, looks]) => {
  await showPage(`<zov:commandButton id="button" ${attributes}/>`)
  const always = ['zov-node', 'zov-commandButton', 'zov-commandButton-normal']
  const names = [...document.getElementById('button')!.classList].filter(name => !always.includes(name))
  expect(names.sort()).toEqual(looks)
})

test('ignores taps on a disabled button, and taps while an action or a navigation is in progress', async () => {
  const heard: string[] = []
  const container = await showPage(
    `<zov:commandButton id="save" text="Save" actionListener="#{shop.save}" action="#{shop.leave}"/>
    <zov:commandButton id="off" text="Off" actionListener="#{shop.save}" disabled="true"/>`,
    { beans: { shop: { save: () => heard.push('save'), leave: () => void heard.push('leave') } } },
  )
  container.delay = 100
  const tap = (id: string) => document.getElementById(id)!.click()
  const isAsked = (method: string) => JSON.stringify(container.requests).includes(`#{shop.${method}}`)
  tap('off')
  tap('save')
  for (const method of ['save', 'leave']) {
    await expect.poll(() => isAsked(method), { interval: 5 }).toBe(true)
    tap('save')
  }
  await expect.poll(() => heard).toEqual(['save', 'leave'])

  // The button reacts again once everything is finished.
  const tapAgain = () => {
    tap('save')
    return heard.length
  }
  await expect.poll(tapAgain).toBe(4)
  expect(heard).toEqual(['save', 'leave', 'save', 'leave'])
})

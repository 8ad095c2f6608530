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

test('a double tap acts once, and a disabled button not at all', async () => {
  let saved = 0
  const container = await showPage(
    `
      <zov:commandButton id="save" text="Save" actionListener="#{shop.save}"/>
      <zov:commandButton id="off" text="Off" actionListener="#{shop.save}" disabled="true"/>
    `,
    { beans: { shop: { save: () => saved++ } } },
  )
  container.delay = 50
  const tap = (id: string) => document.getElementById(id)!.click()
  tap('off')
  tap('save')
  tap('save')
  await expect.poll(() => saved).toBe(1)
  // It acts again when the first action is over.
  const tapAgain = () => {
    tap('save')
    return saved
  }
  await expect.poll(tapAgain).toBe(2)
})

import { expect } from 'vitest'
import { flow, openFeature, read, view } from './feature.ts'
import { test } from './harness.ts'

const files = {
  'pages/name.xml': view(`
    <zov:inputText id="name" label="Name" value="#{person.name}"/>
    <zov:outputText id="greeting" value="Hello #{person.name}"/>
    <zov:commandButton id="next" text="Next" action="thanks"/>`),
  'pages/thanks.xml': view(`
    <zov:outputText id="thanks" value="Thank you, #{person.name}"/>
    <zov:commandButton id="back" text="Back" action="__back"/>`),
  'tavoc-mobile-config.xml': flow('name', 'thanks'),
}

test('a value of the Java layer shows, an edit is written back, a button leads on', async ({ phone }) => {
  await openFeature(phone, { files, application: () => ({ beans: { person: { name: 'Ada' } } }) })
  await phone.getByText('Hello Ada').waitFor()
  await phone.getByLabel('Name').fill('Grace')
  await phone.getByText('Next').tap()
  await phone.getByText('Thank you, Grace').waitFor()
  expect(await read(phone, '#{person.name}')).toBe('Grace')
  await phone.getByText('Back').tap()
  await phone.getByText('Hello Grace').waitFor()
})

test('images are found beside their page, or from the root of the feature', async ({ phone }) => {
  const sources = ['icon.png', 'icons\\new\\icon.png', '/images/logo.png', 'data:,', '']
  const images = sources.map(source => `<zov:image source="${source}" shortDesc="${source}."/>`)
  const pages = { 'pages/first.xml': view(images.join('')) }
  const pictures = ['pages/icon.png', 'pages/icons/new/icon.png', 'images/logo.png', 'pages/']
  await openFeature(phone, {
    files: { ...pages, ...Object.fromEntries(pictures.map(path => [path, ''])) },
    application: () => ({}),
  })
  await phone.locator('.zov-image').last().waitFor()
  const shown = await phone
    .locator('.zov-image')
    .evaluateAll(elements => elements.map(element => element.getAttribute('src')))
  const folder = 'test-feature/public_html'
  expect(shown).toEqual([
    `${folder}/pages/icon.png`,
    `${folder}/pages/icons/new\\icon.png`,
    `${folder}/images/logo.png`,
    'data:,',
    `${folder}/pages/`,
  ])
})

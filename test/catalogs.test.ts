import { expect } from 'vitest'
import { test } from './harness.ts'

test('uses the most specific message catalog that exists', async ({ phone, expectedErrors }) => {
  expectedErrors.push(/404/)
  const serve = (name: string, texts: string) =>
    phone.route(`**/${name}.js`, route => route.fulfill({ body: `tavo.qv.resource.${name}={${texts}}` }))
  await serve('ShopBundle', '"HELLO":"Welcome","BYE":"Goodbye"')
  await serve('ShopBundle_fr', '"HELLO":"Bienvenue"')
  await phone.route('**/ShopBundle_de.js', route =>
    route.fulfill({ body: 'tavo.qv.resource.ShopBundle={"HELLO":"Willkommen"}' }),
  )
  const lines: string[] = []
  phone.on('console', message => lines.push(message.text()))
  await phone.goto('login.html')
  await phone.evaluate('tavo.qv.log.Framework.init(tavo.qv.log.level.INFO, "%LEVEL% %MESSAGE%")')

  const load = (...locales: string[]) =>
    phone.evaluate(`tavo.qv.resource.loadMessageBundle('ShopBundle', 'js', ${JSON.stringify(locales)})`)
  const hello = () => phone.evaluate(`tavo.qv.resource.getInfoString('ShopBundle', 'HELLO')`)
  await load('en-US', 'fr', 'fr-FR')
  await expect.poll(hello).toBe('Bienvenue')
  await expect
    .poll(() => phone.evaluate(`tavo.qv.resource.getInfoString('ShopBundle', 'BYE')`))
    .toBe('Goodbye') // the French catalog lacks it
  expect(await hello()).toBe('Bienvenue')
  await load('en-US', 'de')
  await expect.poll(hello).toBe('Willkommen')
  await load('en-US', 'xx')
  await expect.poll(hello).toBe('Welcome')
  expect(lines.filter(line => /^(INFO|WARNING) .*ShopBundle/.test(line))).toEqual([
    'WARNING Failed to load js/resource/ShopBundle_fr_FR.js from ',
    'INFO Loaded js/resource/ShopBundle_fr.js',
    'INFO Loaded message bundle ShopBundle for locale fr',
    'INFO Loaded js/resource/ShopBundle.js',
    'INFO Loaded js/resource/ShopBundle_de.js',
    'INFO Loaded message bundle ShopBundle for locale de',
    'INFO Loaded js/resource/ShopBundle.js',
    'WARNING Failed to load js/resource/ShopBundle_xx.js from ',
    'INFO Loaded js/resource/ShopBundle.js',
    'INFO Loaded message bundle ShopBundle for locale en-US',
  ])
})

const COUNT = 'zov_carousel_TIP_SPIN_INFO_X_OF_Y'

test.for([
  ['fr', '4 sur 11'],
  ['fr-CA', '4 sur 11'],
  ['pt-br', '4 de 11'],
  ['ja-JP', '4 / 11'],
  ['nb-NO', '4 av 11'],
  ['zh-Hans-CN', '4 / 11'],
  ['zh-HK', '4 of 11'],
  ['ar-EG', '4 من 11'],
  ['he-IL', '4 of 11'],
  ['uk', '4 of 11'],
  ['en-GB', '4 of 11'],
])('with the language %s, the user reads "%s"', async ([language, text], { phone }) => {
  await phone.goto(`login.html?lang=${language}`)
  const look = (bundle: string, key: string) =>
    phone.evaluate(`tavo.qv.resource.getInfoString('${bundle}', '${key}', 4, 11)`)
  await expect.poll(() => look('ZOVInfoBundle', COUNT)).toBe(text)
  await expect.poll(() => look('TAVOErrorBundle', 'ERROR_IN_EL_PARSING__ID')).toBe('TAVO-QV-15501')
})

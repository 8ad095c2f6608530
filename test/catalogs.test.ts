import { expect } from 'vitest'
import { test } from './harness.ts'

test('the most specific message catalog that there is serves', async ({ phone, expectedErrors }) => {
  expectedErrors.push(/404/)
  const serve = (name: string, text: string) =>
    phone.route(`**/${name}.js`, route =>
      route.fulfill({ body: `tavo.qv.resource.${name}={"HELLO":"${text}"}` }),
    )
  await serve('ShopBundle', 'Welcome')
  await serve('ShopBundle_fr', 'Bienvenue')
  const lines: string[] = []
  phone.on('console', message => lines.push(message.text()))
  await phone.goto('login.html')
  await phone.evaluate('tavo.qv.log.Framework.init(tavo.qv.log.level.INFO, "%LEVEL% %MESSAGE%")')

  const load = (...locales: string[]) =>
    phone.evaluate(`tavo.qv.resource.loadMessageBundle('ShopBundle', 'js', ${JSON.stringify(locales)})`)
  const hello = () => phone.evaluate(`tavo.qv.resource.getInfoString('ShopBundle', 'HELLO')`)
  await load('en-US', 'fr', 'fr-FR')
  await expect.poll(hello).toBe('Bienvenue')
  await load('en-US', 'xx')
  await expect.poll(hello).toBe('Welcome')
  expect(lines.filter(line => /^(INFO|WARNING) .*ShopBundle/.test(line))).toEqual([
    'WARNING Failed to load js/resource/ShopBundle_fr_FR.js from ',
    'INFO Loaded js/resource/ShopBundle_fr.js',
    'INFO Loaded message bundle ShopBundle for locale fr',
    'WARNING Failed to load js/resource/ShopBundle_xx.js from ',
    'INFO Loaded js/resource/ShopBundle.js',
    'INFO Loaded message bundle ShopBundle for locale en-US',
  ])
})

test('the package holds the English catalogs', async ({ phone }) => {
  await phone.goto('login.html')
  await phone.evaluate(`tavo.qv.resource.loadTAVOMessageBundles('js', ['en'])`)
  const text = () => phone.evaluate(`tavo.qv.resource.getErrorId('TAVOErrorBundle', 'ERROR_IN_EL_PARSING')`)
  await expect.poll(text).toBe('TAVO-QV-15501')
})

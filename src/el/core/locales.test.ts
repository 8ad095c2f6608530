import { afterEach, expect, test, vi } from 'vitest'
import {
  findTranslation,
  generateLocaleList,
  getJavaLanguage,
  getPageLanguage,
  splitLocale,
} from './locales.ts'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['fr-FR', false, ['en-US', 'fr', 'fr-FR']],
  ['en-GB', true, ['en', 'en-GB']],
  ['zh-Hant-TW', true, ['en-US', 'zh', 'zh-HANT', 'zh-HANT-TW']],
  ['zh-Hant-TW', false, ['en-US', 'zh', 'zh-HANT']],
  ['da', false, ['en-US', 'da']],
])('the locales to try for %s (variant %s)', (tag, withVariant, locales) => {
  expect(generateLocaleList(tag, withVariant)).toEqual(locales)
})

test('the Java form uses underscores and writes the country in capitals', () => {
  expect(['en-us', 'fr', 'pt_BR', 'zh-Hant-TW'].map(tag => getJavaLanguage(tag))).toEqual([
    'en_US',
    'fr',
    'pt_BR',
    'zh_HANT_TW',
  ])
  expect(splitLocale('zh_HANT_TW')).toEqual(['zh', 'HANT', 'TW'])
  expect(splitLocale('fr')).toEqual(['fr', null, null])
})

test.each([
  ['de-DE', 'de'],
  ['pt', 'pt'],
  ['pt-br', 'pt_BR'],
  ['he-IL', 'iw'],
  ['iw', 'iw'],
  ['nb-NO', 'no'],
  ['zh-Hant-TW', 'zh_TW'],
  ['zh-Hans', 'zh_CN'],
  ['zh-CN', 'zh_CN'],
  ['zh-HK', null],
  ['uk', null],
  ['en-GB', null],
  ['ca-ES-valencia', null],
])('a user of %s gets the translation %s', (tag, translation) => {
  expect(findTranslation(tag)).toBe(translation)
})

test.each([
  ['?lang=fr-CA', 'fr-CA'],
  ['?lang=../../evil', 'de-AT'],
  ['?lang=ja_JP_JP', 'de-AT'],
  ['?lang=zh_HK_%23Hant', 'de-AT'],
  ['?lang=', 'de-AT'],
  ['', 'de-AT'],
])('the address %s asks for the language %s', (search, language) => {
  vi.stubGlobal('navigator', { language: 'de-AT' })
  vi.stubGlobal('location', { search })
  expect(getPageLanguage()).toBe(language)
  expect(getJavaLanguage()).toBe(language.replace('-', '_'))
})

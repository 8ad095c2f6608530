import { ar } from './ar.ts'
import { de } from './de.ts'
import { en, type Texts } from './en.ts'
import { fr } from './fr.ts'
import { ja } from './ja.ts'
import { pt } from './pt.ts'

const TRANSLATIONS: Record<string, Texts> = { ar, de, en, fr, ja, pt }

/** The language of the page, such as "pt-BR". */
export const language = document.documentElement.lang

/** The application's texts in that language or, if there is no translation, in English. */
export const texts = { ...en, ...TRANSLATIONS[language.slice(0, 2)] }

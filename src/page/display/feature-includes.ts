import { readJson } from '#base'
import { addFeatureRootPrefix } from '#controller'
import { afterPatience, level } from '#el'
import { includeCss } from '../loading/include-css.ts'
import { includeJs, includeTogether, mayRunTexts } from '../loading/include-js.ts'
import { hasProtocol } from '../loading/resource-paths.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'

/** A script or style sheet of the application that all pages of the feature use. */
interface Include {
  file: string
  type: string
}

interface NativeContainer {
  getZovIncludeList(success: (includes: Include[] | null) => void, failed: (error: unknown) => void): void
}

let included: Promise<void> | undefined

/** Loads the feature's includes, once. If some of them fail, pages are shown without them. */
export function loadFeatureIncludes(): Promise<void> {
  included ??= readIncludeList().then(async includes => {
    const scripts: string[] = []
    for (const { file, type } of Object.values(includes ?? {})) {
      const path = hasProtocol(file) ? file : addFeatureRootPrefix(file)
      if (type === 'StyleSheet') includeCss(path)
      else if (type === 'JavaScript') scripts.push(path)
    }
    if (scripts.length > 0 && !mayRunTexts()) await includeTogether(scripts)
    else for (const path of scripts) includeJs(path)
  })
  return included
}

async function readIncludeList(): Promise<Include[] | null> {
  if (modes.forceMockData) {
    return readJson(addFeatureRootPrefix('featureLevelIncludes.jso')).then(null, () => null)
  }
  const { tavoqv } = globalThis as { tavoqv?: NativeContainer }
  try {
    return await new Promise((resolve, reject) => {
      tavoqv!.getZovIncludeList(resolve, reject)
      afterPatience(() => reject(new Error('no answer')))
    })
  } catch (error) {
    logMessage(level.SEVERE, 'initUI', 'MSG_ZOV_INCLUDE_FAILED', error)
    return null
  }
}

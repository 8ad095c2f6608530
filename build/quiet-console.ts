import { bundles, Framework, level, Performance } from '#el'
import '../src/el/publish.ts'
import TAVOInfoBundle from '../src/resource/TAVOInfoBundle.json' with { type: 'json' }
import ZOVInfoBundle from '../src/resource/ZOVInfoBundle.json' with { type: 'json' }

/** Limits the console of tests to warnings and errors, without measured times. The catalogs have their texts. */
Framework.init(level.WARNING)
Performance.init(level.SEVERE)
Object.assign(bundles, { TAVOInfoBundle, ZOVInfoBundle })

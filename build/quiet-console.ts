import { bundles, Framework, level, Performance } from '#el'
import '../src/el/publish.ts'
import TAVOInfoBundle from '../src/resource/TAVOInfoBundle.json' with { type: 'json' }
import ZOVInfoBundle from '../src/resource/ZOVInfoBundle.json' with { type: 'json' }

/** The console of a test says in words what is wrong, and nothing of the times that the package notes. */
Framework.init(level.WARNING)
Performance.init(level.SEVERE)
Object.assign(bundles, { TAVOInfoBundle, ZOVInfoBundle })

import * as base from '#base'
import * as el from '#el'
import './el/publish.ts'

base.publish('tavo.modules', { base, el })

import * as base from '#base'
import * as controller from '#controller'
import * as el from '#el'
import * as page from '#page'
import './el/publish.ts'
import './controller/publish.ts'
import './page/publish.ts'

base.publish('tavo.modules', { base, controller, el, page })

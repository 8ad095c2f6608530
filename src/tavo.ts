import * as base from '#base'

base.publish('tavo.modules', { base })

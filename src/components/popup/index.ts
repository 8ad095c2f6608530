import { publish } from '#base'
import { registerPopups, registerRenderers } from '#page'
import { processClosePopupBehavior, processShowPopupBehavior } from './behaviors.ts'
import { closePopups } from './open-popups.ts'
import { popup } from './popup.ts'

registerRenderers('zov', { popup })
registerPopups({ processShowPopupBehavior, processClosePopupBehavior })

publish('zov', { processShowPopupBehavior, processClosePopupBehavior })
publish('tavo.qv.internal.zov', { closePopups })

import type { KroXmlNode } from '../browser/xml.ts'
import { KroObj } from '../core/obj.ts'
import { KroContextMenuEvent } from '../events/component-events.ts'

/** Shows no menu itself: the host page opens the popup that a menu definition names. */
export class KroHtmlContextMenuHandler extends KroObj {
  setObj(_owner: unknown): void {}

  prepareMenuItems(_event: unknown, _menuType: string, _menuId?: unknown): void {}

  /** Uses the first definition of the type. The menu id is ignored. */
  getMenuEvent(
    definitions: readonly KroXmlNode[],
    event: { getNativeEvent(): Event | undefined },
    menuType: string,
    _menuId?: unknown,
  ): KroContextMenuEvent | undefined {
    const definition = definitions.find(node => node.getAttribute('t') === menuType)
    return definition && new KroContextMenuEvent(event.getNativeEvent(), definition.getAttribute('id'))
  }
}
KroObj.createSubclass(KroHtmlContextMenuHandler, KroObj, 'KroHtmlContextMenuHandler')

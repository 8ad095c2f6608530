import { KroDocumentUtils, KroObj } from '#toolkit'

/** The defaults fit a canvas: it takes no input, supports no filters and shows every change with its next repaint. */
export const KroCanvasDocumentUtils = { ...KroDocumentUtils }
KroObj.createSubclass(KroCanvasDocumentUtils, KroDocumentUtils, 'KroCanvasDocumentUtils')

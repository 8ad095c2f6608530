import { KroDocumentUtils, KroObj } from '#toolkit'

/** The canvas takes no input, draws no filters and shows every change with its next painting. */
export const KroCanvasDocumentUtils = { ...KroDocumentUtils }
KroObj.createSubclass(KroCanvasDocumentUtils, KroDocumentUtils, 'KroCanvasDocumentUtils')

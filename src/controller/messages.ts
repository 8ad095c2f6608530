const messages = ['no feature entry point path found on URL']

/** The controller's texts for the user, by id. */
export const MsgUtil = {
  NO_FEATURE_ENTRY_POINT: 0,

  getLocalizedText(id: number): string {
    return messages[id] ?? '<bad message ID>'
  },
}

/** The controller's log. Ask `isFine` before building a costly text. */
export const LogUtil = {
  severe(_message: string): void {},
  warning(_message: string): void {},
  info(_message: string): void {},
  fine(_message: string): void {},
  isFine(): boolean {
    return false
  },

  /** Notes a moment in the performance log. */
  perfLog(_message: string): void {},

  showAlert(message: string | null | undefined): void {
    if (message !== undefined && message !== null) alert(message)
  },
}

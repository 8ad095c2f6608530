export interface KroCSSStyle {
  getStyle(name: string): string | undefined
}

export interface KroPoint {
  x: number
  y: number
}

export interface KroRectangle {
  x: number
  y: number
  w: number
  h: number
}

export interface KroMatrix {
  getA(): number
  getB(): number
  getC(): number
  getD(): number
  getTx(): number
  getTy(): number
}

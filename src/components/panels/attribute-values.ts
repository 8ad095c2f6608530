/** The whole number that a value begins with. */
export function readInteger(value: unknown, otherwise: number): number {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? otherwise : number
}

/** One of the values that an attribute knows; the first of them for any other value. */
export function readChoice<Choice extends string>(value: unknown, ...choices: [Choice, ...Choice[]]): Choice {
  return choices.find(choice => choice === value) ?? choices[0]
}

type Alignment = 'start' | 'center' | 'end'

/** The side that an alignment means in the page's direction. */
export function sideOf(alignment: Alignment): 'left' | 'center' | 'right' {
  if (alignment === 'center') return alignment
  const isRightToLeft = document.documentElement.dir === 'rtl'
  return (alignment === 'start') === isRightToLeft ? 'right' : 'left'
}

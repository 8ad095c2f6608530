type Alignment = 'start' | 'center' | 'end'

/** The side that an alignment means in the page's direction. */
export function sideOf(alignment: Alignment): 'left' | 'center' | 'right' {
  if (alignment === 'center') return alignment
  const isRightToLeft = document.documentElement.dir === 'rtl'
  return (alignment === 'start') === isRightToLeft ? 'right' : 'left'
}

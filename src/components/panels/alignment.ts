type Alignment = 'start' | 'center' | 'end'

/** Returns the side that an alignment refers to in the page's text direction. */
export function sideOf(alignment: Alignment): 'left' | 'center' | 'right' {
  if (alignment === 'center') return alignment
  const isRightToLeft = document.documentElement.dir === 'rtl'
  return (alignment === 'start') === isRightToLeft ? 'right' : 'left'
}

import { isRightToLeft } from '#page'

/** Makes the keys of a list work as with native radio buttons: an arrow moves to the next item and selects it. */
export function addArrowKeys(list: HTMLElement): void {
  list.addEventListener('keydown', event => {
    const items = [...list.children] as HTMLElement[]
    const at = items.indexOf(event.target as HTMLElement)
    const step = stepOf(event.key, isRightToLeft(list))
    if (at < 0 || step === 0) return
    event.preventDefault()
    const next = items.at((at + step) % items.length)!
    next.focus()
    next.click()
  })
}

function stepOf(key: string, isMirrored: boolean): number {
  const isBack = key === 'ArrowUp' || key === (isMirrored ? 'ArrowRight' : 'ArrowLeft')
  if (isBack) return -1
  return key.startsWith('Arrow') ? 1 : 0
}

import { bench } from 'vitest'
import { testDrawing } from '../svg/test-drawing.ts'
import { KroAxis } from './index.ts'

const groups = Array.from({ length: 1000 }, (_, i) => `Group ${i}`)

const { context, stage, root } = testDrawing()
const axis = KroAxis.newInstance(context, null, null, { position: 'bottom' })
stage.addChild(axis)

bench('an axis of 1,000 groups, measured and drawn', () => {
  const { width, height } = axis.getPreferredSize({ groups }, 300, 100)
  axis.render({ groups }, width, height)
  root.getBBox()
})

const SVG = 'http://www.w3.org/2000/svg'
const plain = document.createElementNS(SVG, 'g')
root.append(plain)

bench('plain DOM code that writes and measures each label, and keeps what fits', () => {
  plain.replaceChildren()
  const labels = groups.map((group, i) => {
    const label = document.createElementNS(SVG, 'text')
    label.textContent = group
    label.setAttribute('x', String((i * 300) / 999))
    label.setAttribute('y', '50')
    label.setAttribute('text-anchor', 'middle')
    label.setAttribute('font-size', '11')
    plain.append(label)
    return label
  })
  let end = Number.NEGATIVE_INFINITY
  for (const [label, box] of labels.map(label => [label, label.getBBox()] as const)) {
    if (box.x < end + 2) label.remove()
    else end = box.x + box.width
  }
  root.getBBox()
})

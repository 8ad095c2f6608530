import { bench } from 'vitest'
import { testDrawing } from '../svg/test-drawing.ts'
import { KroLegend } from './index.ts'

const items = Array.from({ length: 100 }, (_, i) => ({
  id: i + 1,
  text: `Series ${i}`,
  color: `rgb(${i},90,200)`,
}))
const data = { sections: [{ items }] }

const { context, stage, root } = testDrawing()
let legend: KroLegend | undefined

/** Does what a chart does: each drawing gets a new legend, measured for two sides. */
bench('a legend of 100 items, measured in both orientations and drawn', () => {
  legend?.destroy()
  stage.removeChildren()
  legend = KroLegend.newInstance(context, null, null, { orientation: 'horizontal' })
  stage.addChild(legend)
  legend.getPreferredSize(data, 800, 180)
  legend.setOptions({ orientation: 'vertical' })
  const { width, height } = legend.getPreferredSize(data, 240, 600)
  legend.render(data, width, height)
  root.getBBox()
})

const SVG = 'http://www.w3.org/2000/svg'
const plain = document.createElementNS(SVG, 'g')
root.append(plain)

bench('plain DOM code that writes and measures each name', () => {
  plain.replaceChildren()
  const texts = items.map(({ text }) => {
    const label = document.createElementNS(SVG, 'text')
    label.textContent = text
    label.setAttribute('font-size', '11')
    label.setAttribute('fill', '#333333')
    plain.append(label)
    return label
  })
  const columnWidth = 23 + Math.max(...texts.map(label => label.getBBox().width))
  items.forEach(({ color }, i) => {
    const x = Math.floor(i / 46) * columnWidth
    const y = (i % 46) * 13
    const marker = document.createElementNS(SVG, 'rect')
    for (const [name, value] of Object.entries({ x, y, width: 10, height: 10, fill: color })) {
      marker.setAttribute(name, String(value))
    }
    plain.append(marker)
    texts[i]!.setAttribute('x', String(x + 15))
    texts[i]!.setAttribute('y', String(y + 9))
  })
  root.getBBox()
})

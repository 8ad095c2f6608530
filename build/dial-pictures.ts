/**
 * Draws the faces and needles of the dial gauges. Run `npx tsx build/dial-pictures.ts` to change how they look. Sizes,
 * pivots and angles come from the gauge's own table, so that needles point at the marks.
 */
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { chromium } from 'playwright-core'
import {
  DefaultDialGaugeStyle,
  DIAL_GAUGE_IMAGE_PATH,
  type Face,
  type Needle,
} from '../src/components/krom/gauge/dial-styles.ts'
import { findChromium } from './chromium.ts'

/** The colours of a family of dials. */
interface Look {
  rim: [top: string, bottom: string]
  face: [top: string, bottom: string]
  mark: string
  needle: string
}

const LOOKS: Record<string, Look> = {
  antique: {
    rim: ['#e3c88f', '#8a6a34'],
    face: ['#fffaf0', '#efdfbd'],
    mark: '#4a3618',
    needle: '#2d2012',
  },
  light: {
    rim: ['#e1e7ee', '#cdd5df'],
    face: ['#ffffff', '#f7f9fb'],
    mark: '#4a5666',
    needle: '#d6402b',
  },
  dark: {
    rim: ['#7c8796', '#20262e'],
    face: ['#3a434f', '#1d232b'],
    mark: '#e3e8ee',
    needle: '#ffb02e',
  },
}

const MARKS = 50
/** How much of a needle's length lies between its pivot and its point. The marks begin beyond the point. */
const REACH = { antique: 510 / 734, other: 425 / 652 }

/** Draws a face at the size of its first picture, to which its pivot refers. */
function drawFace(name: string, { images, ...face }: Face): string {
  const family = familyOf(images[0]!.source)
  const { rim, face: colors, mark } = LOOKS[family]!
  const { width, height } = images[0]!
  const outline = (inset: number) => outlineOf(name, width, height, face.anchorY, inset)
  const reach = REACH[family === 'antique' ? 'antique' : 'other']
  const start = ((face.indicatorLength * Math.min(width, height)) / 2) * reach + 4
  const marks = Array.from({ length: MARKS + 1 }, (_, at) => {
    const isMajor = at % 5 === 0
    const angle = ((face.startAngle - (face.angleExtent * at) / MARKS) * Math.PI) / 180
    const [cos, sin] = [Math.cos(angle), -Math.sin(angle)]
    const [from, to] = [start + (isMajor ? 0 : 6), start + 14]
    const [x, y] = [face.anchorX, face.anchorY]
    return `<path d="M${x + from * cos} ${y + from * sin}L${x + to * cos} ${y + to * sin}"
      stroke="${mark}" stroke-width="${isMajor ? 2 : 1}" stroke-opacity="${isMajor ? 1 : 0.4}" stroke-linecap="round"/>`
  })
  return `
    <defs>
      <linearGradient id="rim" x2="0" y2="1"><stop stop-color="${rim[0]}"/><stop offset="1" stop-color="${rim[1]}"/></linearGradient>
      <linearGradient id="face" x2="0" y2="1"><stop stop-color="${colors[0]}"/><stop offset="1" stop-color="${colors[1]}"/></linearGradient>
    </defs>
    <path d="${outline(1)}" fill="url(#rim)"/>
    <path d="${outline(3)}" fill="url(#face)"/>
    ${marks.join('')}`
}

function outlineOf(name: string, width: number, height: number, pivotY: number, inset: number): string {
  const [left, top, right, bottom] = [inset, inset, width - inset, height - inset]
  if (name.startsWith('circle')) {
    const radius = width / 2 - inset
    return `M${left} ${height / 2}a${radius} ${radius} 0 1 1 0 .01z`
  }
  const corner = 24 - inset
  const foot = `V${bottom - corner}a${corner} ${corner} 0 0 1 ${-corner} ${corner}H${left + corner}a${corner} ${corner} 0 0 1 ${-corner} ${-corner}`
  if (name.startsWith('rectangle')) {
    return `M${left} ${top + corner}a${corner} ${corner} 0 0 1 ${corner} ${-corner}H${right - corner}a${corner} ${corner} 0 0 1 ${corner} ${corner}${foot}z`
  }
  return `M${left} ${pivotY}A${right - width / 2} ${pivotY - top} 0 0 1 ${right} ${pivotY}${foot}z`
}

/**
 * Draws a needle that points up. Those of light and dark dials have a ring for the value. It shows the face, since the
 * value has a colour that is readable there, whichever of them a page chooses.
 */
function drawNeedle({ anchorX: x, anchorY: y, images: [image] }: Needle): string {
  const family = familyOf(image!.source)
  const { needle } = LOOKS[family]!
  if (family === 'antique') {
    return `
      <path d="M${x} 0L${x + 13} ${y}L${x + 7} ${image!.height - 50}H${x - 7}L${x - 13} ${y}z" fill="${needle}"/>
      <circle cx="${x}" cy="${image!.height - 42}" r="39" fill="${needle}"/>
      <circle cx="${x}" cy="${y}" r="38" fill="${needle}"/>
      <circle cx="${x}" cy="${y}" r="15" fill="${LOOKS.antique!.rim[0]}"/>`
  }
  const radius = image!.width / 2 - 8
  return `
    <path d="M${x} 0L${x + 40} ${y - radius + 4}H${x - 40}z" fill="${needle}"/>
    <circle cx="${x}" cy="${y}" r="${radius}" fill="none" stroke="${needle}" stroke-width="10"/>`
}

function familyOf(source: string): string {
  return source.slice(DIAL_GAUGE_IMAGE_PATH.length).split('/')[0]!
}

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()

/** Saves a drawing as all of its pictures. It is drawn at the size of the first one and scaled for the others. */
async function save(drawing: string, { images }: { images: Face['images'] }): Promise<void> {
  const { width: ownWidth, height: ownHeight } = images[0]!
  for (const { source, width, height, bidi } of images) {
    const mirror = bidi ? `transform="matrix(-1 0 0 1 ${ownWidth} 0)"` : ''
    await page.setViewportSize({ width, height })
    await page.setContent(`<body style="margin: 0">
      <svg width="${width}" height="${height}" viewBox="0 0 ${ownWidth} ${ownHeight}" preserveAspectRatio="none" style="display: block">
        <g ${mirror}>${drawing}</g>
      </svg>`)
    const path = source.replace('css/', 'src/styles/')
    await mkdir(dirname(path), { recursive: true })
    await page.screenshot({ path, omitBackground: true })
  }
}

for (const [name, face] of Object.entries(DefaultDialGaugeStyle.backgrounds)) {
  await save(drawFace(name, face), face)
}
for (const needle of Object.values(DefaultDialGaugeStyle.indicators)) await save(drawNeedle(needle), needle)
await browser.close()

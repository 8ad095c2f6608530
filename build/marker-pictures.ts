/**
 * Draws the markers of street maps. Run `npx tsx build/marker-pictures.ts` to change how they look. Hovered and
 * selected markers differ from the others by more than their colour.
 */
import { mkdir } from 'node:fs/promises'
import { chromium } from 'playwright-core'
import { findChromium } from './chromium.ts'

const SIZE = 32
const FOLDER = 'src/styles/images/geomap'

/** The signs on the markers. */
const SIGNS = {
  dot: '<circle cx="16" cy="16" r="3.5" fill="#fff"/>',
  ring: '<circle cx="16" cy="16" r="5" fill="none" stroke="#fff" stroke-width="2.5"/>',
  tick: '<path d="M10.5 16.5l4 4 7.5-8.5" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"/>',
}

/** Google Maps gets flat circles, the map server gets balls. */
const flat = (color: string, sign: keyof typeof SIGNS) => `
  <circle cx="16" cy="16" r="11" fill="${color}" stroke="#fff" stroke-width="2"/>${SIGNS[sign]}`

const ball = (color: string, shade: string, sign: keyof typeof SIGNS) => `
  <radialGradient id="ball" cx="0.35" cy="0.3" r="0.8">
    <stop stop-color="${color}"/><stop offset="1" stop-color="${shade}"/>
  </radialGradient>
  <circle cx="16" cy="16" r="12" fill="url(#ball)" stroke="${shade}"/>${SIGNS[sign]}`

const PICTURES = {
  'red-circle': flat('#d6402b', 'dot'),
  'ylw-circle': flat('#b97a00', 'ring'),
  'blu-circle': flat('#1c5fb0', 'tick'),
  ball_ena: ball('#5aa7e8', '#175a9c', 'dot'),
  ball_ovr: ball('#f0b03c', '#9a5f00', 'ring'),
  ball_sel: ball('#52b86b', '#136b30', 'tick'),
}

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE } })
await mkdir(FOLDER, { recursive: true })
for (const [name, drawing] of Object.entries(PICTURES)) {
  await page.setContent(`<body style="margin: 0">
    <svg width="${SIZE}" height="${SIZE}" style="display: block; filter: drop-shadow(0 1px 1px rgb(0 0 0 / 40%))">
      ${drawing}
    </svg>`)
  await page.screenshot({ path: `${FOLDER}/${name}.png`, omitBackground: true })
}
await browser.close()

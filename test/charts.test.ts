import { expect } from 'vitest'
import { createFinger } from './finger.ts'
import { PHONE, TABLET, test } from './harness.ts'

/** Runs in the page. Returns the texts that extend beyond their chart, overlap another text, or are cut. */
function misplacedTexts(): string[] {
  // A line of text is higher than its letters.
  const spare = 3
  const isWithin = (inner: DOMRect, outer: DOMRect) =>
    inner.left >= outer.left &&
    inner.right <= outer.right &&
    inner.top >= outer.top - spare &&
    inner.bottom <= outer.bottom + spare
  const overlap = (a: DOMRect, b: DOMRect) =>
    a.left < b.right && b.left < a.right && a.top + spare < b.bottom && b.top + spare < a.bottom
  return [...document.querySelectorAll('.picture svg')].flatMap(svg => {
    const texts = [...svg.querySelectorAll('text')]
      // A scrolling legend hides some of its texts.
      .filter(text => text.checkVisibility({ visibilityProperty: true }) && !text.closest('[clip-path]'))
      .map(text => ({ name: text.textContent, box: text.getBoundingClientRect() }))
    return texts.flatMap(({ name, box }, index) => [
      ...(isWithin(box, svg.getBoundingClientRect()) ? [] : [`${name} leaves the chart`]),
      ...(name.endsWith('...') ? [`${name} is cut`] : []),
      ...texts
        .slice(index + 1)
        .filter(other => overlap(box, other.box))
        .map(other => `${name} covers ${other.name}`),
    ])
  })
}

test.for([
  ['a phone', 'ltr', PHONE],
  ['a phone', 'rtl', PHONE],
  ['a tablet', 'ltr', TABLET],
  ['a tablet', 'rtl', TABLET],
] as const)(
  'the page of charts has room for every text on %s, %s',
  async ([, direction, device], { open }) => {
    const page = await open(device)
    await page.route('**/charts.html', async route => {
      const response = await route.fetch()
      const html = (await response.text()).replace('<html', `<html dir="${direction}"`)
      await route.fulfill({ response, body: html })
    })
    await page.goto('charts.html')
    const charts = page.locator('.picture svg')
    expect(await charts.count()).toBeGreaterThan(10)
    for (const chart of await charts.all()) expect(await chart.locator('text').count()).toBeGreaterThan(0)
    expect(await page.evaluate(misplacedTexts)).toEqual([])
  },
)

test('a resting finger shows the nearest value, or that of the series whose name was tapped in the legend', async ({
  phone,
}) => {
  await phone.goto('charts.html')
  const heading = phone.getByRole('heading', { name: 'Lines', exact: true })
  const chart = phone.locator('article', { has: heading }).locator('svg')
  await chart.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await chart.boundingBox())!
  const place = (across: number, down: number) => ({ x: x + across * width, y: y + down * height })
  const cursor = chart.locator('[id=dc]')
  const tip = () => cursor.locator('text').evaluateAll(lines => lines.map(line => line.textContent))

  const finger = await createFinger(phone)
  await finger.press(place(0.44, 0.3))
  await expect.poll(tip).toEqual(['Series: Hall', 'Group: 12:00', 'Value: 23'])
  await finger.move(place(0.12, 0.3))
  await expect.poll(tip).toEqual(['Series: Hall', 'Group: 6:00', 'Value: 17'])
  expect((await cursor.boundingBox())!.x).toBeGreaterThanOrEqual(x)
  await finger.lift()
  await cursor.waitFor({ state: 'hidden' })

  await chart.getByText('Yard', { exact: true }).tap()
  await chart.locator('[opacity="0.35"]').first().waitFor({ state: 'attached' })
  await finger.press(place(0.44, 0.3))
  await expect.poll(tip).toEqual(['Series: Yard', 'Group: 12:00', 'Value: 18'])
  await finger.lift()
})

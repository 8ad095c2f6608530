import { expect } from 'vitest'
import { openFeature, waitUntilIdle } from './feature.ts'
import { test } from './harness.ts'

const emptyPage = { files: { 'pages/empty.xml': '' }, application: () => ({}) }

test('what keeps a feature from starting is told, with the indicator gone', async ({ phone }) => {
  const told: string[] = []
  phone.on('dialog', dialog => {
    told.push(dialog.message())
    dialog.accept()
  })
  await openFeature(phone, emptyPage)
  await expect
    .poll(() => told.join())
    .toBe('Unable to load the XML file: test-feature/public_html/pages/empty.xml (Empty response)')
  await waitUntilIdle(phone)

  await phone.goto('bootstrap.html?featureRoot=test-feature')
  await expect.poll(() => told.at(-1)).toBe('no feature entry point path found on URL')
})

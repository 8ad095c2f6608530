import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { openFeature, read, view, write } from './feature.ts'
import { ANDROID, TABLET, test } from './harness.ts'

const files = {
  'pages/visit.xml': view(`
      <zov:validationGroup id="visit">
        <zov:inputDate label="Day" value="#{visit.day}"/>
        <zov:inputDate label="Time" value="#{visit.time}" inputType="time"/>
        <zov:inputDate label="Start" value="#{visit.start}" inputType="datetime"/>
        <zov:inputDate label="Fixed" value="#{visit.start}" readOnly="true"/>
        <zov:inputDate label="End" value="#{visit.end}"/>
      </zov:validationGroup>
      <zov:commandButton text="Save" inlineStyle="position: fixed; inset: 50% 0 0" actionListener="#{visit.save}">
        <zov:validationBehavior group="visit"/>
      </zov:commandButton>`),
}

/** Half past midnight on 29 February, two hours east of Greenwich. */
const application = () => {
  const night = '2012-02-28T22:30:15.250Z'
  const visit = { day: night, time: night, start: night, end: null, saved: 0, save: () => visit.saved++ }
  return { beans: { visit } }
}

const expectValue = (page: Page, name: string, value: unknown) =>
  expect.poll(() => read(page, `#{visit.${name}}`)).toEqual(value)

test.for([
  {
    timezoneId: 'Africa/Cairo',
    shown: ['2012-02-29', '00:30:15.250', '2012-02-29T00:30'],
    written: ['2013-01-31T22:30:15.250Z', '2012-02-28T22:05:15.250Z', '2016-02-28T22:00:15.250Z'],
  },
  {
    timezoneId: 'America/Panama',
    shown: ['2012-02-28', '17:30:15.250', '2012-02-28T17:30'],
    written: ['2013-02-01T22:30:15.250Z', '2012-02-28T05:05:15.250Z', '2016-02-29T05:00:15.250Z'],
  },
])(
  'dates are shown and written in the time zone $timezoneId',
  async ({ timezoneId, shown, written }, { open }) => {
    const page = await open({ timezoneId })
    await openFeature(page, { files, application })
    const fields = ['Day', 'Time', 'Start'].map(label => page.getByLabel(label))
    await fields[0]!.waitFor()
    expect(await Promise.all(fields.map(field => field.inputValue()))).toEqual(shown)

    const texts = ['2013-02-01', '00:05', '2016-02-29T00:00']
    for (const [at, name] of ['day', 'time', 'start'].entries()) {
      await fields[at]!.fill(texts[at]!)
      await fields[at]!.blur()
      await expectValue(page, name, written[at])
    }
    await fields[0]!.fill('')
    await fields[0]!.blur()
    await expectValue(page, 'day', null)
  },
)

test.for(['America/New_York', 'Pacific/Auckland'])(
  'a date without a time is the same day in %s',
  async (timezoneId, { open }) => {
    const page = await open({ timezoneId })
    await openFeature(page, {
      files: {
        'pages/party.xml': view(`
        <zov:inputDate label="Day" value="#{party.day}"/>
        <zov:outputText value="#{party.day}"><zov:convertDateTime pattern="d MMMM"/></zov:outputText>`),
      },
      application: () => ({ beans: { party: { day: '2026-01-31' } } }),
    })
    await page.getByText('31 January').waitFor()
    const day = page.getByLabel('Day')
    expect(await day.inputValue()).toBe('2026-01-31')
    await day.fill('2026-02-01')
    await day.blur()
    await page.getByText('1 February').waitFor()
    expect(await read(page, '#{party.day}')).toBe('2026-02-01')
  },
)

test('a year of two digits is read as a year near the present', async ({ tablet }) => {
  await openFeature(tablet, { files, application })
  // The second time, the model has that day already.
  for (let times = 0; times < 2; times++) {
    await tablet.getByLabel('Day').focus()
    await tablet.keyboard.type('013126')
    await tablet.getByLabel('Day').blur()
    await expect.poll(() => read(tablet, '#{visit.day}')).toMatch('2026-01-31')
    await expect.poll(() => tablet.getByLabel('Day').inputValue()).toBe('2026-01-31')
  }
})

test('an incomplete date stays in the field, and nothing can be saved until it is complete', async ({
  tablet,
}) => {
  await openFeature(tablet, { files, application })
  const save = tablet.getByRole('button', { name: 'Save' })
  const message = tablet.getByRole('alertdialog').getByText('Day: ')
  await tablet.getByLabel('Day').focus()
  await tablet.keyboard.press('Delete')
  for (const attempt of ['with the focus in the field', 'again']) {
    await save.click()
    await message.waitFor()
    await tablet.getByRole('button', { name: 'OK' }).click()
    await expectValue(tablet, 'saved', 0)
    await expectValue(tablet, 'day', '2012-02-28T22:30:15.250Z')
    expect(await tablet.getByLabel('Day').inputValue(), attempt).toBe('')
  }
  await tablet.getByLabel('Day').fill('2012-02-01')
  await save.click()
  await expectValue(tablet, 'saved', 1)
})

test('on Android, a picker sets dates and times step by step, by touch and by key', async ({ open }) => {
  const page = await open({ ...ANDROID, timezoneId: 'Africa/Cairo' })
  await openFeature(page, { files, application })
  const field = (label: string) => page.getByRole('button', { name: label })
  const column = (name: string) => page.getByRole('spinbutton', { name })
  const step = (name: string) => page.locator(`.zov-inputDate-datePicker-${name}`)
  const set = () => page.getByRole('button', { name: 'Set' }).tap()
  const expectColumns = async (...texts: string[]) =>
    expect(await page.getByRole('spinbutton').allTextContents()).toEqual(texts)

  await field('Time 12:30 AM').tap()
  await expectColumns('12', '30', 'AM')
  await set()
  await expectValue(page, 'time', '2012-02-28T22:30:15.250Z')

  await field('Day Feb 29, 2012').tap()
  await step('secondColumn-increment').tap()
  await expectColumns('FEB', '1', '2012')
  await step('secondColumn-decrement').tap()
  await step('thirdColumn-increment').tap()
  await expectColumns('FEB', '29', '2013')
  await set()
  await field('Day Feb 28, 2013').waitFor()
  await expectValue(page, 'day', '2013-02-27T22:30:15.250Z')

  await field('Start Feb 29, 2012 12:30 AM').focus()
  await page.keyboard.press('Enter')
  await column('month').press('ArrowDown')
  await page.getByRole('button', { name: '12:30 AM' }).tap()
  await column('minute').press('ArrowUp')
  await page.getByRole('button', { name: 'Jan 29, 2012' }).tap()
  await expectColumns('JAN', '29', '2012')
  await set()
  await expectValue(page, 'start', '2012-01-28T22:31:00.000Z')

  await field('End').tap()
  await step('firstColumn-increment').tap()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await expectValue(page, 'end', null)
  // The Save button beneath the picker has not been pressed.
  await expectValue(page, 'saved', 0)
  const fixed = page.getByRole('textbox', { name: 'Fixed' })
  expect(await fixed.textContent()).toBe('Jan 29, 2012')
})

test('west of Greenwich the picker keeps the day that it shows', async ({ open }) => {
  const page = await open({ ...ANDROID, timezoneId: 'America/Panama' })
  await openFeature(page, { files, application })
  await page.getByRole('button', { name: 'Day Feb 28, 2012' }).tap()
  await page.locator('.zov-inputDate-datePicker-secondColumn-increment').tap()
  await page.getByRole('button', { name: 'Set' }).tap()
  await expectValue(page, 'day', '2012-02-29T22:30:15.250Z')
  await page.getByRole('button', { name: 'Day Feb 29, 2012' }).waitFor()
})

test('on Android a field shows the date at once, even if an earlier one was stored meanwhile', async ({
  open,
}) => {
  const page = await open(ANDROID)
  await openFeature(page, { files, application })
  const choosePreviousDay = async (before: string) => {
    await page.getByRole('button', { name: `Day ${before}` }).tap()
    await page.locator('.zov-inputDate-datePicker-secondColumn-decrement').tap()
  }
  const set = () => page.getByRole('button', { name: 'Set' }).tap()
  await page.evaluate('container.standIn.delay = 1000')
  await choosePreviousDay('Feb 28, 2012')
  await set()
  await choosePreviousDay('Feb 27, 2012')
  await expectValue(page, 'day', '2012-02-27T22:30:15.250Z')
  await page.waitForTimeout(500) // until the field shows that
  await page.evaluate('container.standIn.delay = 10_000')
  await set()
  await page.getByRole('button', { name: 'Day Feb 26, 2012' }).waitFor({ timeout: 2000 })
})

test.for([
  ['fr', 'Day 29 févr. 2012', ['29', 'FÉVR', '2012']],
  ['ja', 'Day 2012/02/29', ['2012', '2月', '29']],
] as const)(
  'on Android a date reads as the user writes it: %s',
  async ([language, day, columns], { open }) => {
    const page = await open({ ...ANDROID, timezoneId: 'Africa/Cairo' })
    await openFeature(page, { files, application }, `&lang=${language}`)
    await page.getByRole('button', { name: day }).tap()
    expect(await page.getByRole('spinbutton').allTextContents()).toEqual(columns)
  },
)

test('dates follow the time zone in which the user returns to the phone', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/flight.xml': view(`
        <zov:outputText value="#{flight.start}">
          <zov:convertDateTime pattern="d MMMM HH:mm zzzz"/>
        </zov:outputText>
        <zov:outputText value="On #{flight.day}"/>
        <zov:inputDate label="Start" inputType="time" value="#{flight.start}"/>
        <zov:inputText label="Seat" value="#{flight.seat}"/>`),
    },
    application: () => {
      const day = { '.type': 'java.util.Date', time: Date.UTC(2012, 1, 28, 22, 30) }
      return { beans: { flight: { start: '2012-02-28T22:30:00.000Z', day, seat: '' } } }
    },
  })
  const session = await phone.context().newCDPSession(phone)
  for (const [timezoneId, day, time, text] of [
    ['Africa/Cairo', '2/29/12', '00:30', '29 February 00:30 Eastern European Standard Time'],
    ['America/Panama', '2/28/12', '17:30', '28 February 17:30 Eastern Standard Time'],
  ] as const) {
    await session.send('Emulation.setTimezoneOverride', { timezoneId })
    await phone.getByLabel('Seat').fill(`by the window in ${timezoneId}`)
    await phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await phone.getByText(text).waitFor()
    await phone.getByText(`On ${day}`).waitFor()
    expect(await phone.getByLabel('Start').inputValue()).toContain(time)
    expect(await phone.getByLabel('Seat').inputValue()).toContain(timezoneId)
    await session.send('Emulation.setTimezoneOverride', { timezoneId: '' })
  }
})

test.for([
  ['iOS', TABLET],
  ['Android', ANDROID],
] as const)('a date field and a time field can share one value: %s', async ([, device], { open }) => {
  const page = await open({ ...device, timezoneId: 'Africa/Cairo' })
  await openFeature(page, {
    files: {
      'pages/visit.xml': view(`
        <zov:inputDate label="Day" value="#{visit.start}"/>
        <zov:inputDate label="Time" value="#{visit.start}" inputType="time"/>`),
    },
    application,
  })
  await page.getByText('Time').waitFor()
  await page.evaluate('container.standIn.delay = 300')
  if (device === TABLET) {
    await page.getByLabel('Day').fill('2012-03-01')
    await page.getByLabel('Time').fill('09:15')
    await page.getByLabel('Time').blur()
    await expectValue(page, 'start', '2012-03-01T07:15:15.250Z')
    return
  }
  const change = async (field: string, column?: string) => {
    await page.getByRole('button', { name: field }).tap()
    if (column) await page.getByRole('spinbutton', { name: column }).press('ArrowUp')
    await page.getByRole('button', { name: 'Set' }).tap()
  }
  await change('Day')
  await change('Day', 'year')
  await change('Time', 'minute')
  await expectValue(page, 'start', '2013-02-27T22:31:15.250Z')
})

test('a German clock on Android has 24 hours', async ({ open }) => {
  const page = await open({ ...ANDROID, timezoneId: 'Africa/Cairo' })
  await openFeature(page, { files, application }, '&lang=de')
  await write(page, '#{visit.time}', '2012-02-28T16:30:00Z')
  await page.getByRole('button', { name: 'Time 18:30' }).tap()
  expect(await page.getByRole('spinbutton').allTextContents()).toEqual(['18', '30'])
  for (let count = 0; count < 6; count++) await page.getByRole('spinbutton').first().press('ArrowUp')
  await page.getByRole('button', { name: 'Festlegen' }).tap()
  await page.getByRole('button', { name: 'Time 00:30' }).waitFor()
  await page.getByRole('button', { name: 'Start 29.02.2012 00:30' }).waitFor()
})

test.for([
  ['iOS', TABLET],
  ['Android', ANDROID],
] as const)(
  'a time of day entered into an empty field has no seconds: %s',
  async ([name, device], { open }) => {
    const page = await open(device)
    await openFeature(page, {
      files: {
        'pages/shop.xml': view('<zov:inputDate label="Closes" value="#{shop.closes}" inputType="time"/>'),
      },
      application: () => ({ beans: { shop: { closes: null } } }),
    })
    if (name === 'Android') {
      await page.getByRole('button', { name: 'Closes' }).tap()
      await page.getByRole('button', { name: 'Set' }).tap()
    } else {
      await page.getByLabel('Closes').fill('18:30')
      await page.getByLabel('Closes').blur()
    }
    await expect.poll(() => read(page, '#{shop.closes}')).toMatch(/:00\.000Z$/)
  },
)

import { expect } from 'vitest'
import { flow, openFeature, read, view } from './feature.ts'
import { press, test } from './harness.ts'

test('the console names what a page refers to and lacks, and nothing else', async ({ phone }) => {
  const lines: string[] = []
  phone.on('console', message => lines.push(message.text()))
  const button = (text: string, content: string, action = '') =>
    `<zov:commandButton text="${text}" ${action && `action="${action}"`}>${content}</zov:commandButton>`
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:outputTxt value="Hello"/>
        <zov:validationGroup id="all"><zov:inputText value="#{person.name}"/></zov:validationGroup>
        <zov:validationGroup id="later" rendered="false"/>
        ${button('Ask', '<zov:showPopupBehavior popupId="question"/>')}
        ${button('Save', '<zov:validationBehavior group="al"/><zov:validationBehavior group="later"/>')}
        ${button('Next', '', 'secnd')}`),
      'pages/second.xml': view(''),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => ({ beans: { person: { name: 'Ada' } } }),
  })
  for (const name of ['Ask', 'Save', 'Next']) await press(phone, name)
  await expect.poll(() => lines).toHaveLength(4)
  const mistakes = [
    /zov:outputTxt/,
    /popup.*"question"/,
    /validationGroup.*"al"/,
    /outcome "secnd" of @first/,
  ]
  expect(lines).toEqual(mistakes.map(mistake => expect.stringMatching(mistake)))
})

test('a missing property is reported with the class of the bean', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=customers&file=pages/customers.xml')
  await phone.getByText('Ivy House').waitFor()
  await expect(read(phone, '#{customers.nme}')).rejects.toThrow('Customers has no property "nme".')
  await expect(read(phone, '#{texts.HOEM}')).rejects.toThrow('MessageBundle has no property "HOEM".')
})

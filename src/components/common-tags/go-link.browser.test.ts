import { expect, test } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import './publish.ts'

test.for([
  ['https://finch.example/a?b=c', 'https://finch.example/a?b=c'],
  ['tel:+44-117-496-0112', 'tel:+44-117-496-0112'],
  ['help.html', 'help.html'],
  ['', null],
  ['javascript:alert(1)', null],
  [' java\nscript:alert(1)', null],
  ['JavaScript:alert(1)', null],
  ['data:text/html,<script>alert(1)</script>', null],
  ['file:///sdcard/downloads/page.html', null],
])('a link to %j', async ([url, followed]) => {
  removeVariable('shop')
  await showPage('<zov:goLink id="link" text="Shop" url="#{shop.url}"/>', {
    beans: { shop: { url } },
  })
  await expect.poll(() => document.getElementById('link')?.textContent).toBe('Shop')
  expect(document.getElementById('link')!.getAttribute('href')).toBe(followed)
})

test.for([
  ['visits://customers/#{shop.url}', 'visits://customers/7'],
  ['Visits://customers/#{shop.url}', 'Visits://customers/7'],
  ['javascript:#{shop.url}', null],
  ['JavaScript:#{shop.url}', null],
])('a link to %s, which the page document begins', async ([url, followed]) => {
  removeVariable('shop')
  await showPage(`<zov:goLink id="link" text="Shop" url="${url}"/>`, { beans: { shop: { url: '7' } } })
  await expect.poll(() => document.getElementById('link')?.textContent).toBe('Shop')
  expect(document.getElementById('link')!.getAttribute('href')).toBe(followed)
})

test('makes a disabled link unusable, and names it by its description', async () => {
  await showPage('<zov:goLink id="link" text="Shop" shortDesc="Our shop" url="shop.html" disabled="true"/>')
  const link = document.getElementById('link')!
  expect([link.localName, link.role, link.ariaDisabled, link.ariaLabel]).toEqual([
    'span',
    'link',
    'true',
    'Our shop',
  ])
})

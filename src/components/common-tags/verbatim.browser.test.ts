import { expect, test } from 'vitest'
import { showPage } from '../../page/test-support.ts'
import './publish.ts'

test('the markup of an indented section is shown', async () => {
  await showPage(`<zov:verbatim id="terms">
    <![CDATA[Pay within <b>30 days</b>]]>
  </zov:verbatim>`)
  await expect.poll(() => document.querySelector('#terms b')?.textContent).toBe('30 days')
})

/*
 * Runs both page builders on an address and an error name full of markup characters.
 */
import { expect, test } from 'vitest'
import { buildDnsErrorPage, buildSslErrorPage } from './markup'

test.each([buildDnsErrorPage, buildSslErrorPage])('an address is text, never markup: %o', (build) => {
  const page = build(`https://site.test/"'\`\\<img src=x>&amp;`, 'ERR_<b>')
  // Quotes, backtick and backslash are dropped; an ampersand that was already escaped is escaped
  // again.
  expect(page).toContain('site.test/&lt;img src=x&gt;&amp;amp; ')
  expect(page).toContain('>ERR_&lt;b&gt;<')
})

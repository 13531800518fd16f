/*
 * Runs both detectors over the same agent texts; a row holds the text, the name, the version for
 * the login and the browser's own main version.
 */
import { expect, test } from 'vitest'
import { detectBrowser, detectBrowserMajor } from './detectBrowser'

const WINDOWS = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)'
const WEBKIT = 'AppleWebKit/537.36 (KHTML, like Gecko)'
const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko)'

test.each([
  [`${WINDOWS} ${WEBKIT} Chrome/120.0.6099.71 Safari/537.36`, 'Chrome', '120.0.6099.71', 120],
  [`${WINDOWS} ${WEBKIT} Chrome/99.0.1 Safari/537.36`, 'Chrome', '99.0.1', 99],
  [`${WINDOWS} ${WEBKIT} Chrome/119.0.0.0 Safari/537.36 OPR/105.0.0.0`, 'OPR', '119.0.0.0', 105],
  [`${WINDOWS} ${WEBKIT} Chrome/70.0.3538.102 Safari/537.36 Edge/18.19582`, 'Edge', '70.0.3538.102', 18],
  [`${MAC} Version/17.2 Safari/605.1.15`, 'Safari', '17.2', 17],
  [`${MAC} Safari/605.1.15`, 'Safari', '', NaN],
  ['Mozilla/5.0 (X11; Linux x86_64; rv:121.0) Gecko/20100101 Firefox/121.0', 'Firefox', '121.0', 121],
  ['Mozilla/5.0 (Windows NT 10.0; Trident/7.0; rv:11.0) like Gecko', 'IE', '11', 11],
  ['Mozilla/5.0 (compatible; MSIE 10.0; Windows NT 6.2; Trident/6.0)', 'IE', '6.0', 10],
  ['curl/8.5.0', '未知浏览器', '', NaN],
])('%s', (agent, browser, version, major) => {
  expect(detectBrowser(agent)).toEqual({ browser, version })
  // toEqual takes NaN as equal to NaN.
  expect(detectBrowserMajor(agent)).toEqual({ browser, version: major })
})

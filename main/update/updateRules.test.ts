/*
 * Checks the rules for updates as tables of cases: which addresses may supply a package, which
 * paths may be installed, and where the window goes. Known hosts, the look at the disk and the
 * screen's work area are passed in as arguments, so neither files nor Electron are needed.
 */
import { expect, test } from 'vitest'
import { isTrustedUpdateUrl, judgePackage, placeUpdateWindow } from './updateRules'

const hosts = ['downloads.site.test', 'www.site.test']
// The parsed host name is in lower case and has no port, so capitals and 8443 do no harm. What
// stands before an @ is a user name: there the host is evil.test.
test.each([
  ['a known host', 'https://downloads.site.test/new.exe', true],
  ['in capitals, with a port', 'https://WWW.site.test:8443/new.exe', true],
  ['without encryption', 'http://downloads.site.test/new.exe', false],
  ['below a known host', 'https://a.downloads.site.test/new.exe', false],
  ['a known host as a user name', 'https://www.site.test@evil.test/new.exe', false],
  ['a file', 'file://www.site.test/new.exe', false],
  ['no address', 'new.exe', false],
])('a package from %s', (_why, address, expected) => expect(isTrustedUpdateUrl(address, hosts)).toBe(expected))
test('the local service counts only where it is named', () => {
  const address = 'http://127.0.0.1:8787/updates/new.exe'
  expect(isTrustedUpdateUrl(address, hosts)).toBe(false)
  expect(isTrustedUpdateUrl(address, hosts, 'http://127.0.0.1:8787')).toBe(true)
  // Origins are compared whole; 878 is merely the beginning of 8787.
  expect(isTrustedUpdateUrl(address, hosts, 'http://127.0.0.1:878')).toBe(false)
})

// The path is resolved before it is compared, and both sides get a closing separator, without
// which `packages-2` would count as inside `packages`. Undefined means no objection.
test.each([
  ['the fetched package', '/home/me/Downloads/packages/new.EXE', undefined],
  ['no text', { path: '/home/me/Downloads/packages/new.exe' }, '⚠️安装路径无效'],
  ['a way out of the folder', '/home/me/Downloads/packages/../other.exe', '⚠️安装包路径不合法'],
  ['a folder that only begins so', '/home/me/Downloads/packages-2/new.exe', '⚠️安装包路径不合法'],
  ['another kind of file', '/home/me/Downloads/packages/new.zip', '⚠️安装包格式不支持'],
  ['a file that is gone', '/home/me/Downloads/packages/gone.exe', '⚠️下载失败'],
])('to install: %s', (_what, path, message) => {
  const folder = '/home/me/Downloads/packages'
  const refusal = judgePackage(path, { folder, extension: '.exe', exists: (file) => !file.includes('gone') })
  expect(refusal?.message).toBe(message)
})

/**
 * A screen to the left of the first one: its x runs from -1920 to 0.
 */
const left = { x: -1920, y: 0, width: 1920, height: 1040 }
const size = { width: 300, height: 300 }
const button = { x: 900, y: 40, right: 1000, width: 100, height: 30 }
// The right edges of window and button meet: -1500 + 1000 - 300 = -800, and 100 + 40 + 5 = 145. In
// the second case 945 + 300 passes 1040, so it goes above: 900 + 40 - 30 - 300 - 5 = 605. In the
// third, -2200 is moved to the screen's edge.
test.each([
  ['under the button', { x: -1500, y: 100 }, { x: -800, y: 145 }],
  ['above it where the screen ends', { x: -1500, y: 900 }, { x: -800, y: 605 }],
  ['beyond the left edge', { x: -2900, y: 100 }, { x: -1920, y: 145 }],
])('the window shows %s', (_where, main, place) =>
  expect(placeUpdateWindow({ ...main, width: 1280, height: 800 }, size, button, () => left)).toEqual(place),
)

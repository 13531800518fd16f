import { expect, test, vi } from 'vitest'
import { rendererUrlArguments } from '../pages'
import { isTrustedDomain, validateBrowserTabUrl, validateExternalLink, validateUrl } from './UrlSecurity'

vi.hoisted(() => (process.env.ONDREL_ENVIRONMENT = 'production'))
vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../log/logger')

const pageProgram = rendererUrlArguments()[0]!.replace(/^.*?=/, '')

test.each([
  ['blank', '  ', ''],
  [
    'what ends like a program',
    'https://site.test/setup.exe?q=https://shop.com',
    'https://site.test/setup.exe?q=https://shop.com',
  ],
  ['blanks around it, capitals', '  HTTPS://Site.test/A ', 'https://site.test/A'],
])('a tab may open %s', (_why, address, sanitizedUrl) =>
  expect(validateBrowserTabUrl(address)).toEqual({ isValid: true, sanitizedUrl }),
)

test.each([
  ['SHELL:startup', '不允许的协议: shell:'],
  [' \tjavascript:alert(1)', '不允许的协议: javascript:'],
  ['java\nscript:alert(1)', '不支持的协议: javascript:'],
  ['file:///etc/passwd', '不允许的协议: file:'],
  [`${pageProgram}#/settings`, '不允许的协议: file:'],
  ['blob:https://site.test/1', '不支持的协议: blob:'],
  ['about:blank', '不支持的协议: about:'],
  ['ftp://site.test', '不支持的协议: ftp:'],
  ['//site.test/a', 'URL格式无效'],
  ['site test', 'URL格式无效'],
])('no tab opens %j', (address, error) => expect(validateBrowserTabUrl(address)).toEqual({ isValid: false, error }))

test.each([
  ['https://www.ondrel.example/a', undefined],
  ['https://deep.www.ondrel.example/', undefined],
  ['http://localhost:8080/', undefined],
  ['http://127.0.0.1/', '不允许访问内网地址'],
  ['https://evil-localhost/', '不允许访问的域名: evil-localhost'],
  ['https://www.ondrel.example@evil.test/', '不允许访问的域名: evil.test'],
  ['', 'URL不能为空'],
])('outside link %j', (address, error) => expect(validateExternalLink(address).error).toBe(error))

test('a host outside the list passes only as a tab', () => {
  expect(validateBrowserTabUrl('https://site.test').isValid).toBe(true)
  expect(validateUrl('https://site.test').error).toBe('不允许访问的域名: site.test')
})

test.each([
  [`${pageProgram}#/desk`, true],
  ['file:///tmp/index.html', false],
  ['https://cloud.ondrel.example/', true],
  ['https://a.store.ondrel.example/report.html', false],
  ['https://resources.ondrel.example/', false],
  ['https://site.test/?www.ondrel.example', false],
  ['http://localhost:3000/', false],
  ['http://127.0.0.1/', false],
  ['ftp://www.ondrel.example/', false],
  ['no address', false],
])('hardware without asking: %s', (address, trusted) => expect(isTrustedDomain(address)).toBe(trusted))

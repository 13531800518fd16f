import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { ProxyConfig } from 'electron'
import { browser } from '../chromium/browser'
import { makeFolder } from '../makeFolder'

/** The key fixes the extension's id, and so its address. It guards nothing. */
const KEY =
  'MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAuDXyuIRrprYfzFF+SPiv6BqbetTK7B7c2sAnWYE10s5vWkSZgr6yC04ysi9EhZKjJs/Qyrak/6Z258lzsctu5zOED4YJ45wQwyfptFcsZsowVr/4+ZK7+Flk/WKVq8Dd06dBvoeNwIGFJ59X4Kk1xtJj8p0VPQjyhErM8mHYGkqyl5ocrpHVTK24ALJ41bzCrHlu/bARu0p7AnXq4JB13Asdp25SfRIyNjLJoboqlt5KSrTHczwGyCDSEOF4fOXo3YoRBYOQXFAdaEW2UOr22LTqo90uYoxV3WI8h0OnpQq5wbjQl2KVav/c0OdnTOOOkyxVo+HNN3A99bIVXvIf6wIDAQAB'
const PAGE = 'chrome-extension://dhlefooogadkkaneopelagambhhpkbop/proxy.html'
const ATTEMPTS = 500

/** Chromium's protocol can't change the proxy of a running profile; an extension of our own can. */
export function writeProxyExtension(folder: string): string {
  makeFolder(folder)
  writeFileSync(join(folder, 'proxy.html'), '')
  const manifest = { manifest_version: 3, name: 'proxy', version: '1', key: KEY, permissions: ['proxy'] }
  writeFileSync(join(folder, 'manifest.json'), JSON.stringify(manifest))
  return folder
}

export async function applyProxy(config: ProxyConfig): Promise<void> {
  const { targetId } = await browser.send('Target.createTarget', { url: PAGE, background: true })
  try {
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    const expression = `globalThis.chrome?.proxy
      ? chrome.proxy.settings.set({ value: ${JSON.stringify(proxySettings(config))} }).then(() => true) : false`
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const parameters = { expression, awaitPromise: true, returnByValue: true }
      const { result, exceptionDetails } = await browser.send('Runtime.evaluate', parameters, sessionId)
      if (exceptionDetails) throw new Error(`The proxy setting was refused: ${exceptionDetails.exception?.description}`)
      if (result.value === true) return
      // the extension's page isn't loaded yet
      await new Promise((resolve) => setTimeout(resolve, 20))
    }
    throw new Error('The proxy setting could not be reached')
  } finally {
    await browser.send('Target.closeTarget', { targetId })
  }
}

/** From the shell's form ("http=host:80;https=host:81", "socks5://host:1080") to that of Chromium's extensions. */
function proxySettings({ mode, proxyRules = '', proxyBypassRules = '', pacScript }: ProxyConfig): object {
  const wanted = mode ?? (pacScript ? 'pac_script' : proxyRules ? 'fixed_servers' : 'system')
  if (wanted === 'pac_script') return { mode: wanted, pacScript: { url: pacScript } }
  if (wanted !== 'fixed_servers') return { mode: wanted }
  const rules: Record<string, unknown> = { bypassList: proxyBypassRules.split(/[,;]/).filter(Boolean) }
  for (const rule of proxyRules.split(';').filter(Boolean)) {
    const [, kind, scheme = 'http', host, port] =
      /^(?:(\w+)=)?(?:(\w+):\/\/)?([^:,]+)(?::(\d+))?/.exec(rule.trim()) ?? []
    const server = { scheme, host, port: Number(port ?? (scheme.startsWith('socks') ? 1080 : 80)) }
    const names = { http: 'proxyForHttp', https: 'proxyForHttps', ftp: 'proxyForFtp', socks: 'fallbackProxy' }
    rules[names[kind as keyof typeof names] ?? 'singleProxy'] = server
  }
  return { mode: wanted, rules }
}

import type { ProxyConfig } from 'electron'
import { browser } from '../chromium/browser'

const PAGE = 'chrome-extension://dhlefooogadkkaneopelagambhhpkbop/proxy.html'
const ATTEMPTS = 500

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

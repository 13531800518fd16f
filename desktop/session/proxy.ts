/*
 * Translates Electron's proxy configuration into the settings object of Chromium's extension API
 * and applies it by running a line of script in an extension.
 */
import type { ProxyConfig } from 'electron'
import { runInExtension } from '../chromium/extension'

export const applyProxy = (config: ProxyConfig): Promise<void> =>
  runInExtension(`chrome.proxy.settings.set({ value: ${JSON.stringify(proxySettings(config))} })`)

/** From the shell's form ("http=host:80;https=host:81", "socks5://host:1080") to that of Chromium's extensions. */
function proxySettings({ mode, proxyRules = '', proxyBypassRules = '', pacScript }: ProxyConfig): object {
  // A given mode wins. Otherwise a script goes before rules, and with neither the system's
  // settings apply.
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

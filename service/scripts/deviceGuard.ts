import type { OutsideScripts } from '../../shared/service/outsideScripts'

/** Runs in the page, served as its own source text. It judges nothing and gives every device a token. */
export function installDeviceGuard() {
  const page: OutsideScripts = window as Window & OutsideScripts
  page.initGeeGuard = ({ appId }, callback) => {
    const token = `local-${appId.slice(0, 4)}-${crypto.randomUUID()}`
    setTimeout(() => callback({ data: { gee_token: token } }), 20)
  }
}

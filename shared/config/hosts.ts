/** Whether an address lies on one of the hosts or below it. An entry with a port ("127.0.0.1:8787") asks for that port. */
export function isOnHost(address: string | URL, hosts: readonly string[]): boolean {
  let url: URL
  try {
    url = new URL(address)
  } catch {
    return false
  }
  return hosts.some((entry) => {
    const wanted = entry.trim().toLowerCase()
    const actual = (wanted.includes(':') ? url.host : url.hostname).toLowerCase()
    return actual === wanted || actual.endsWith(`.${wanted}`)
  })
}

/** The address with the values put into its query; pairs without a value fall out, nothing is encoded. */
export function mergeQuery(values: Record<string, string>, address = window.location.href): string {
  const [beforeFragment = '', ...fragment] = address.split('#')
  const [start = '', query = ''] = beforeFragment.split('?')
  const pairs = new Map<string, string>()
  for (const pair of query.split('&')) {
    const end = pair.indexOf('=')
    if (end > 0) pairs.set(pair.slice(0, end), pair.slice(end + 1))
  }
  for (const [name, value] of Object.entries(values)) pairs.set(name, value)
  const text = [...pairs].filter(([, value]) => value !== '').map(([name, value]) => `${name}=${value}`)
  return [text.length ? `${start}?${text.join('&')}` : start, ...fragment].join('#')
}

/** A cookie of the page, as it stands there. */
export function readSsoCookie(name: string, cookies = document.cookie): string | undefined {
  const entry = cookies.split(';').map((text) => text.trim())
  return entry.find((text) => text.startsWith(`${name}=`))?.slice(name.length + 1)
}

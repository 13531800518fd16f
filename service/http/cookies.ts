/**
 * Parses a Cookie header into a record without prototype; the last duplicate wins, and values may
 * contain "=".
 */
export function readCookies(header = ''): Record<string, string> {
  const cookies: Record<string, string> = Object.create(null)
  for (const entry of header.split(';')) {
    const [name, ...value] = entry.split('=')
    if (name?.trim()) cookies[name.trim()] = value.join('=').trim()
  }
  return cookies
}

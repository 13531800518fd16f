/** Turns the service's own addresses in all texts, however deep they lie, into those of another port. */
export function moveAddresses<T extends object>(root: T, from: number, to: number): T {
  if (from === to) return root
  // also where an address is part of another one
  const own = new RegExp(String.raw`(127\.0\.0\.1|localhost|\[::1\])(:|%3A)${from}(?!\d)`, 'g')
  const seen = new Set<object>()
  const open: object[] = [root]
  const move = (value: unknown): unknown => {
    if (typeof value === 'string') return value.replace(own, `$1$2${to}`)
    if (value !== null && typeof value === 'object' && !seen.has(value)) {
      seen.add(value)
      open.push(value)
    }
    return value
  }
  for (let next = open.pop(); next; next = open.pop()) {
    if (next instanceof Map)
      for (const [key, value] of next) {
        move(key)
        next.set(key, move(value))
      }
    else if (!ArrayBuffer.isView(next)) {
      const fields = next as Record<string, unknown>
      for (const name of Object.keys(fields)) fields[name] = move(fields[name])
    }
  }
  return root
}

const SECOND = 1_000

const maps = new Map<string, Map<unknown, unknown>>()
let numbers = new Map<string, number>()

/**
 * What the service remembers: written into its folder, where it has one, and forgotten by `control/reset`. It may hold
 * any plain data, as keys, too; an object that occurs in several maps is still one after the next start.
 */
export function keptMap<Key, Value>(name: string): Map<Key, Value> {
  const map = new Map<Key, Value>()
  maps.set(name, map as Map<unknown, unknown>)
  return map
}

/**
 * The next id of a kind. Clients keep things by these, so none comes again: those of a service that remembers nothing
 * begin with the present second.
 */
export function nextNumber(kind: string): number {
  const next = (numbers.get(kind) ?? Math.floor(Date.now() / SECOND)) + 1
  numbers.set(kind, next)
  return next
}

export function forgetAll() {
  for (const map of maps.values()) map.clear()
}

export interface Memory {
  maps: Map<string, Map<unknown, unknown>>
  numbers: Map<string, number>
}

export const memory = (): Memory => ({ maps, numbers })

export function remember(former: Memory) {
  numbers = former.numbers
  for (const [name, entries] of former.maps) for (const [key, value] of entries) maps.get(name)?.set(key, value)
}

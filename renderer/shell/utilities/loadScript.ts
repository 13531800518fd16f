const loading = new Map<string, Promise<void>>()

/** Loads an outside party's script once. Fails when it hasn't come within `limit` milliseconds; a later call tries again. */
export function loadScript(address: string, limit = 10_000): Promise<void> {
  const known = loading.get(address)
  if (known) return known

  const script = document.createElement('script')
  const loaded = new Promise<void>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(`${address} did not answer in time`)), limit)
    script.onload = () => {
      clearTimeout(timer)
      resolve()
    }
    script.onerror = () => {
      clearTimeout(timer)
      reject(new Error(`${address} could not be loaded`))
    }
  }).catch((error: unknown) => {
    loading.delete(address)
    script.remove()
    throw error
  })
  loading.set(address, loaded)
  script.src = address
  document.head.append(script)
  return loaded
}

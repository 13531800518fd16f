/** Computes once for each object: while it stays the same, so does the result, and nobody redraws for it. */
export function perObject<From extends object, To>(compute: (from: From) => To): (from: From) => To {
  const results = new WeakMap<From, { value: To }>()
  return (from) => {
    const result = results.get(from) ?? { value: compute(from) }
    results.set(from, result)
    return result.value
  }
}

const FASTEST = 10_000

let speed = 1
const listeners = new Set<() => void>()

/** 1 is a pace to read along with, 2 twice as fast. */
export function setSpeed(value: number) {
  speed = Math.min(Math.max(value, 0.01), FASTEST) || 1
  for (const listener of listeners) listener()
}

/** The returned function ends that. */
export function onSpeedChange(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** A question may ask for its own pace: "?speed=20" anywhere in it. */
export function speedOf(question: string): number {
  const own = Number(/\?speed=([\d.]+)/.exec(question)?.[1])
  return own > 0 ? Math.min(own, FASTEST) : speed
}

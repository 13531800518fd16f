/**
 * What the host asked of a desktop that isn't there: menus, boxes, links to open ... Tests and the viewer read it.
 */
interface RecordedCall {
  name: string
  values: unknown[]
}

export const recordedCalls: RecordedCall[] = []

/** A long-running application must not fill the memory with its own past. */
const LIMIT = 1000

export function record(name: string, ...values: unknown[]): void {
  recordedCalls.push({ name, values })
  if (recordedCalls.length > LIMIT) recordedCalls.shift()
}

/** Something that shall go wrong. The first one that fits a request is used. */
export interface Fault {
  /** As in the endpoint declarations; a "*" at the end takes every path that begins so. */
  path: string
  /** How many requests it strikes; without it, all until the next reset. */
  times?: number
  /** Milliseconds before anything else happens. */
  wait?: number
  /** The connection breaks without an answer. */
  drop?: boolean
  /** An HTTP failure with an empty body. */
  status?: number
  /** A business code with its text and data, in place of the real answer. */
  code?: number
  desc?: string
  data?: unknown
  /** Event streams: the connection breaks after so many events, or after so many bytes. */
  cutAfterFrames?: number
  cutAfterBytes?: number
  /** The cut stream ends like a finished one instead of breaking. */
  endCleanly?: boolean
  /** Data of events without a name that still come before the cut. */
  lastFrames?: string[]
  /** Event streams: nothing more comes after so many events, but the connection stays. 0: not even the first one. */
  silentAfterFrames?: number
  /** Event streams: these get lost, counted from 1. */
  loseFrames?: number[]
  /** Event streams: after so many, one comes that belongs to another question. */
  foreignAfterFrames?: number
}

let faults: Fault[] = []

export function addFault(fault: Fault) {
  faults.push({ ...fault, path: fault.path.replace(/^\//, '') })
}

export function clearFaults() {
  faults = []
}

/** Answers the fault for a path and counts it. */
export function takeFault(path: string): Fault | undefined {
  const fault = faults.find(({ path: wanted }) =>
    wanted.endsWith('*') ? path.startsWith(wanted.slice(0, -1)) : path === wanted,
  )
  if (fault?.times !== undefined && --fault.times <= 0) faults = faults.filter((other) => other !== fault)
  return fault
}

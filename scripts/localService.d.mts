import type { ChildProcess } from 'node:child_process'

/** @param folder keeps what it remembers; without one it begins empty. */
export function startService(
  folder?: string,
  output?: 'inherit' | 'ignore',
): Promise<{ address: string; service: ChildProcess }>

/**
 * Gives TypeScript callers the types of the process checks in isRunning.mjs.
 */
export function isRunning(pid: number): boolean
export function beginOf(pid: number): string

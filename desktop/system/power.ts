/*
 * Answers questions about battery and idle time from plain fields that can be set directly, and
 * keeps the numbers of the power save blockers that are running in a set.
 */
import { record } from '../record'
import { guarded, ShellObject } from '../shellObject'

class PowerMonitor extends ShellObject {
  onBatteryPower = false
  idleSeconds = 0

  getSystemIdleTime(): number {
    return this.idleSeconds
  }

  getSystemIdleState(threshold: number): 'active' | 'idle' {
    // The threshold itself counts as idle: 60 seconds at a threshold of 60 give "idle".
    return this.idleSeconds >= threshold ? 'idle' : 'active'
  }

  isOnBatteryPower(): boolean {
    return this.onBatteryPower
  }
}

export const powerMonitor = new PowerMonitor()

const blockers = new Set<number>()
let lastBlocker = 0

export const powerSaveBlocker = guarded('powerSaveBlocker', {
  start(type: 'prevent-app-suspension' | 'prevent-display-sleep'): number {
    record('powerSaveBlocker.start', type)
    // Numbers start at 1 and are not used again, so a stale number can't stop a later blocker.
    blockers.add(++lastBlocker)
    return lastBlocker
  },
  stop(id: number): boolean {
    record('powerSaveBlocker.stop', id)
    // True only if the blocker was still running; a second stop gives false.
    return blockers.delete(id)
  },
  isStarted: (id: number): boolean => blockers.has(id),
})

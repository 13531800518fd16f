/*
 * Starts a monitor for the tabs and hands back its cleanup.
 */
import type { Feature } from '../mainWindow/Feature'
import { NetworkMonitor } from './NetworkMonitor'

export const installConnection: Feature = (_window, tabs) => {
  const monitor = new NetworkMonitor(tabs)
  monitor.startMonitoring()
  return [() => monitor.cleanup()]
}

/** The hardware identifier that goes with every request to the service; read again at each start. */
import { randomUUID } from 'node:crypto'
import { logger } from '../log/logger'
import { isMac, isOpenHarmony } from '../platform'
import { mainStore } from '../store/mainStore'
import { type RunCommand, runCommand } from './runCommand'

export async function readDeviceId(run: RunCommand = runCommand): Promise<void> {
  // Nothing is read or stored here, so a value already in the store stays.
  if (isOpenHarmony) return
  if (isMac) return mainStore.set('biosUuid', await readMacDeviceId(run))
  try {
    const lines = (await run('wmic csproduct get UUID')).split('\n')
    // The first line is the heading: "UUID\r\nAB-12\r\n" gives "AB-12", trim taking the carriage
    // return. Without a second line null is stored.
    mainStore.set('biosUuid', lines[1]?.trim() ?? null)
  } catch (error) {
    logger.warn('[设备标识] 读取失败，保留原值:', String(error))
  }
}

async function readMacDeviceId(run: RunCommand): Promise<string> {
  const identifier = await readField(run, 'ioreg -rd1 -c IOPlatformExpertDevice', 'IOPlatformUUID', 3)
  // The line reads "IOPlatformUUID" = "AB-12", so field 3 is the quoted value. An empty result
  // goes to the fallback just like a missing one.
  return identifier?.replaceAll('"', '') || readMacDeviceFallbackId(run)
}

async function readMacDeviceFallbackId(run: RunCommand): Promise<string> {
  // "Serial Number (system): X1" has its value in field 4.
  const serial = await readField(run, 'system_profiler SPHardwareDataType', 'Serial Number', 4)
  if (serial) return serial
  // A generated identifier is stored and used again, so it stays the same at later starts.
  const generated = mainStore.getText('generatedDeviceUUID') ?? randomUUID()
  mainStore.set('generatedDeviceUUID', generated)
  return generated
}

/** A field, counted from 1, of the line that holds the label. */
async function readField(run: RunCommand, command: string, label: string, field: number): Promise<string | undefined> {
  try {
    const line = (await run(command)).split('\n').find((text) => text.includes(label))
    return line?.trim().split(/\s+/)[field - 1]
  } catch (error) {
    logger.warn('[设备标识] 读取失败:', String(error))
    // A failed command counts as a missing field, which lets the next source be tried.
    return undefined
  }
}

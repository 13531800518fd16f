import type { Platform } from '../../shared/platform'
import { platform } from '../platform'

/** The number by which the service knows a client. Systems without a client of their own count as Windows. */
export function clientTypeOf({ system, arch }: Platform): 6 | 8 | 9 | 10 {
  if (system === 'openharmony') return 6
  if (system !== 'darwin') return 8
  return arch === 'arm64' ? 10 : 9
}

export const clientType = clientTypeOf(platform)

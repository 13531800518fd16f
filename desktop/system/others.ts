/** Small modules that need no behaviour on a machine without a desktop. */
import type { CrashReporterStartOptions } from 'electron'
import { record } from '../record'
import { guarded, ShellObject } from '../shellObject'

class SystemPreferences extends ShellObject {
  /** What the person has forbidden. */
  readonly denied = new Set<string>()
  getMediaAccessStatus = (type: string) => (this.denied.has(type) ? 'denied' : 'granted')
  askForMediaAccess = async (_type: string): Promise<boolean> => true
  isTrustedAccessibilityClient = (_prompt: boolean): boolean => true
  getAccentColor = (): string => '0078d4ff'
}
export const systemPreferences = new SystemPreferences()

export const crashReporter = guarded('crashReporter', {
  start: (options: CrashReporterStartOptions): void => record('crashReporter.start', options),
  getLastCrashReport: (): null => null,
  getUploadedReports: (): [] => [],
  addExtraParameter: (key: string, value: string): void => record('crashReporter.addExtraParameter', key, value),
})

/** Readable for everyone who reads the file: there is no key store to ask. */
export const safeStorage = guarded('safeStorage', {
  isEncryptionAvailable: (): boolean => false,
  encryptString(_text: string): Buffer {
    throw new Error(
      'Error while encrypting the text provided to safeStorage.encryptString. Encryption is not available.',
    )
  },
  decryptString(_encrypted: Buffer): string {
    throw new Error(
      'Error while decrypting the ciphertext provided to safeStorage.decryptString. Decryption is not available.',
    )
  },
})

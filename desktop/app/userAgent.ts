/*
 * Derives name, version and user agent from package.json, with defaults for missing fields.
 */
import { packageFile } from './packageFile'
import { SHELL_VERSIONS } from './processFacts'

export const appName = packageFile.productName ?? packageFile.name ?? 'Electron'
export const appVersion = packageFile.version ?? '0.0.0'
/**
 * The name must be one token: "My App" becomes "MyApp".
 */
export const userAgent = `Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) ${appName.replace(/\W/g, '')}/${appVersion} Chrome/${SHELL_VERSIONS.chrome} Electron/${SHELL_VERSIONS.electron} Safari/537.36`

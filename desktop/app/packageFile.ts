/*
 * Finds the application's folder and reads its package.json once, at import; the results stay
 * fixed afterwards.
 */
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

interface PackageFile {
  name?: string
  productName?: string
  version?: string
}

/** The folder of the application's package.json, looked for from the started script upwards. */
export const appFolder = ((): string => {
  const start = dirname(process.argv[1] ?? process.cwd())
  let folder = start
  while (!existsSync(join(folder, 'package.json'))) {
    // The root is its own parent, so the search ends there. The script's folder is then used, and
    // packageFile stays empty.
    if (dirname(folder) === folder) return start
    folder = dirname(folder)
  }
  return folder
})()

export const packageFile: PackageFile = existsSync(join(appFolder, 'package.json'))
  ? (JSON.parse(readFileSync(join(appFolder, 'package.json'), 'utf8')) as PackageFile)
  : {}

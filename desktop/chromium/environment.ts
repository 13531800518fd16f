import { writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { makeFolder } from '../makeFolder'

/**
 * The host alone decides about an address such as "meeting:join". Chromium would also ask, in a box that nobody sees and
 * that takes mouse and keyboard from the page for good. It drops the address if the system names Chromium itself as the
 * program for it: so on Linux it finds an `xdg-settings` in `folder` that always says so.
 */
export function chromiumEnvironment(folder: string): NodeJS.ProcessEnv {
  if (process.platform !== 'linux') return process.env
  makeFolder(folder)
  writeFileSync(join(folder, 'xdg-settings'), '#!/bin/sh\necho yes\n', { mode: 0o755 })
  return { ...process.env, PATH: `${folder}${delimiter}${process.env.PATH ?? ''}` }
}

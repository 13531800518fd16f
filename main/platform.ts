import { app } from 'electron'
import { choosePlatform, type DesktopTool, findMissingTools } from '../shared/platform'

export const platform = choosePlatform(process, process.env, app.isPackaged)

export const isMac = platform.system === 'darwin'
export const isOpenHarmony = platform.system === 'openharmony'
/** Linux has no client of its own: it looks and reports as Windows does. */
export const isWindowsLike = !isMac && !isOpenHarmony

const desktop = isOpenHarmony ? platform.system : process.platform
export const missingTools = findMissingTools(desktop, process.env, app.isPackaged)
export const isMissing = (tool: DesktopTool): boolean => missingTools.includes(tool)

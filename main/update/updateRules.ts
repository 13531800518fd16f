import { extname, normalize, resolve, sep } from 'node:path'
import type { Point, Rectangle } from 'electron'
import type { InstallFailure, UpdateInfo } from '../../shared/channels/update'

/** The host's exact name: whoever may write below it mustn't bring programs. */
export function isTrustedUpdateUrl(address: string, hosts: readonly string[], ownOrigin?: string): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, hostname, origin } = new URL(address)
  return (protocol === 'https:' && hosts.includes(hostname)) || (ownOrigin !== undefined && origin === ownOrigin)
}

export const versionOf = ({ latestVersion, version }: UpdateInfo): string => String(latestVersion ?? version ?? '')

interface PackageFacts {
  folder: string
  extension: '.dmg' | '.exe'
  exists: (path: string) => boolean
}

/** What keeps a file that a page names from being installed. */
export function judgePackage(path: unknown, { folder, extension, exists }: PackageFacts): InstallFailure | undefined {
  const refuse = (message: string): InstallFailure => ({ code: 'PACKAGE_NOT_FOUND', message })
  if (typeof path !== 'string' || !path) return refuse('⚠️安装路径无效')
  if (!(normalize(resolve(path)) + sep).startsWith(normalize(folder) + sep)) return refuse('⚠️安装包路径不合法')
  if (extname(path).toLowerCase() !== extension) return refuse('⚠️安装包格式不支持')
  if (!exists(path)) return refuse('⚠️下载失败')
  return undefined
}

const GAP = 5

/** Under the title bar's update button, above it where the screen ends; without a button in the middle of the window. */
export function placeUpdateWindow(
  main: Rectangle,
  { width, height }: Pick<Rectangle, 'width' | 'height'>,
  button: UpdateInfo['buttonPosition'],
  workAreaAt: (point: Point) => Rectangle,
): Point {
  if (!button)
    return {
      x: main.x + Math.floor((main.width - width) / 2),
      y: main.y + Math.floor((main.height - height) / 2),
    }
  const wanted = { x: Math.round(main.x + button.right - width), y: Math.round(main.y + button.y + GAP) }
  const area = workAreaAt(wanted)
  const isBelow = wanted.y + height <= area.y + area.height
  const above = Math.round(main.y + button.y - button.height - height - GAP)
  return {
    x: Math.max(area.x, Math.min(wanted.x, area.x + area.width - width)),
    y: isBelow ? wanted.y : Math.max(area.y, above),
  }
}

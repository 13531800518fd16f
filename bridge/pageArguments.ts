/** What the host tells a page's process through its arguments. */
import type { DesktopAppearance } from '../shared/channels/appearance'
import type { PageConfiguration } from '../shared/config/configuration'
import type { DesktopTool } from '../shared/platform'

const argument = (name: string): string | undefined =>
  process.argv.find((text) => text.startsWith(`--ondrel-${name}=`))?.slice(`--ondrel-${name}=`.length)

export const pageProgramUrl = argument('renderer-file-url')

export const pageConfiguration = decodeConfiguration(argument('configuration'))

/** What this machine's desktop has no way for. */
export const missingTools = (argument('missing') ?? '').split(',') as DesktopTool[]

/** As it was when the window or view was made. */
export function firstAppearance(): DesktopAppearance | undefined {
  const text = argument('appearance')
  return text === undefined ? undefined : (JSON.parse(text) as DesktopAppearance)
}

function decodeConfiguration(encoded: string | undefined): PageConfiguration | undefined {
  if (!encoded) return undefined
  const bytes = Uint8Array.from(atob(encoded), (character) => character.charCodeAt(0))
  return JSON.parse(new TextDecoder().decode(bytes)) as PageConfiguration
}

export function runtime(): { platform: string; arch: string } {
  const [platform = process.platform, arch = process.arch] = argument('platform')?.split('-') ?? []
  return { platform, arch }
}

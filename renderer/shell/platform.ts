import '../../shared/bridgeObjects'
import type { DesktopTool } from '../../shared/platform'

const name = (): string | undefined => window.rerovuZuzutopRuntime?.platform
export const isHarmonyOS = (): boolean => name() === 'openharmony'
export const isMac = (): boolean => name() === 'darwin'
/** The host calls itself a Windows client there. */
export const isLinux = (): boolean => navigator.userAgent.includes('(X11; Linux')

/** Whether this machine's desktop has no way for it. */
export const isMissing = (tool: DesktopTool): boolean => window.missingDesktopTools?.includes(tool) ?? false

/** For styles that differ between systems. */
export function markPlatform(): void {
  document.documentElement.dataset.platform = name()
}

import '../../shared/bridgeObjects'

const name = (): string | undefined => window.rerovuZuzutopRuntime?.platform
export const isHarmonyOS = (): boolean => name() === 'openharmony'
export const isMac = (): boolean => name() === 'darwin'
/** The host calls itself a Windows client there. */
export const isLinux = (): boolean => navigator.userAgent.includes('(X11; Linux')

/** For styles that differ between systems. */
export function markPlatform(): void {
  document.documentElement.dataset.platform = name()
}

/** The system that the application believes to run on; decides client type, window buttons and tray behaviour. */
export interface Platform {
  system: string
  arch: string
}

/** In unpackaged runs ONDREL_PLATFORM ("win32", "darwin-arm64", "openharmony") replaces what the machine says. */
export function choosePlatform(
  machine: { platform: string; arch: string },
  environment: Record<string, string | undefined>,
  packaged: boolean,
): Platform {
  const [system, arch] = packaged ? [] : (environment.ONDREL_PLATFORM ?? '').split('-')
  return { system: system || machine.platform, arch: arch || machine.arch }
}

/** What some desktops leave no way to do. */
export type DesktopTool = 'floatingBall' | 'autoStart' | 'updates'

/**
 * What the application goes without on this machine; its settings say so. In unpackaged runs ONDREL_MISSING ("updates",
 * several with commas between them, or nothing at all) replaces what the machine says. They never start with the
 * system, which has no program to start.
 */
export function findMissingTools(
  system: string,
  environment: Record<string, string | undefined>,
  packaged: boolean,
): DesktopTool[] {
  if (packaged) return missingOn(system, environment)
  const named = environment.ONDREL_MISSING?.split(',').filter((tool): tool is DesktopTool => tool !== '')
  return [...new Set([...(named ?? missingOn(system, environment)), 'autoStart' as const])]
}

function missingOn(system: string, environment: Record<string, string | undefined>): DesktopTool[] {
  if (system === 'openharmony') return ['floatingBall', 'autoStart', 'updates']
  if (system !== 'linux') return []
  // Wayland tells no program where the pointer is, and lets none place a window: the ball would lie in everybody's way
  return isWayland(environment) ? ['floatingBall', 'updates'] : ['updates']
}

const isWayland = ({ XDG_SESSION_TYPE, WAYLAND_DISPLAY }: Record<string, string | undefined>): boolean =>
  XDG_SESSION_TYPE === 'wayland' || Boolean(WAYLAND_DISPLAY)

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

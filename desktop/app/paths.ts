/*
 * Resolves folder names to paths, where a chosen path goes before the default. Defaults are worked
 * out anew at each call, so they follow changes of the application's name, the switches and the
 * environment.
 */
import { homedir, tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { commandLine } from './commandLine'

/** The folders that the host asks for by name. */
export class Paths {
  private readonly chosen = new Map<string, string>()

  constructor(private readonly appName: () => string) {}

  get(name: string): string {
    const path = this.chosen.get(name) ?? this.defaults()[name]
    if (!path) throw new Error(`Failed to get '${name}' path`)
    return path
  }

  set(name: string, path: string): void {
    // Only names with a default can be set; others throw, as they do in get.
    if (!(name in this.defaults())) throw new Error(`Failed to set path '${name}'`)
    this.chosen.set(name, path)
  }

  private defaults(): Record<string, string> {
    const home = homedir()
    const appData = process.env.XDG_CONFIG_HOME ?? join(home, '.config')
    const given = commandLine.getSwitchValue('user-data-dir')
    // A chosen folder wins over the switch, and the switch over the name. The folders below build
    // on it: with --user-data-dir=/data, logs become /data/logs unless set themselves.
    const userData = this.chosen.get('userData') ?? (given ? resolve(given) : join(appData, this.appName()))
    return {
      home,
      appData,
      userData,
      sessionData: userData,
      logs: join(userData, 'logs'),
      crashDumps: join(userData, 'Crashpad'),
      temp: tmpdir(),
      exe: process.execPath,
      module: process.execPath,
      assets: dirname(process.execPath),
      desktop: join(home, 'Desktop'),
      documents: join(home, 'Documents'),
      downloads: join(home, 'Downloads'),
      music: join(home, 'Music'),
      pictures: join(home, 'Pictures'),
      videos: join(home, 'Videos'),
      recent: join(home, 'Recent'),
    }
  }
}

import { readFileSync, writeFileSync } from 'node:fs'
import type { GlobalShortcut } from 'electron'
import type { ShortcutAction, ShortcutEntry, ShortcutMap } from '../../shared/channels/shortcuts'
import { leavesTyping } from '../../shared/leavesTyping'
import { logger } from '../log/logger'
import { JsonStore } from '../store/jsonStore'
import { replaceFile } from '../store/replaceFile'

const MODIFIERS = ['Cmd', 'Ctrl', 'Option', 'Shift', 'Alt', 'Control']
export const SHORTCUT_ACTIONS: readonly ShortcutAction[] = ['show', 'screenshot']

export function getShortcutConfig(isMac: boolean): ShortcutMap {
  const modifier = isMac ? 'Option' : 'Alt'
  return {
    show: { shortcut: `${modifier}+V`, name: '快捷启动栏' },
    screenshot: { shortcut: `${modifier}+X`, name: '截图提问' },
  }
}

/** The shortcuts that work from anywhere in the system, as the user chose them. */
export class GlobalShortcuts {
  private entries: ShortcutMap | undefined

  constructor(
    private readonly file: string,
    private readonly defaults: ShortcutMap,
    private readonly system: Pick<GlobalShortcut, 'register' | 'unregisterAll' | 'isRegistered'>,
    /** What a shortcut does; undefined while the application has no such tool. */
    private readonly findTool: (action: ShortcutAction) => (() => void) | undefined,
  ) {}

  get shortcuts(): ShortcutMap {
    return structuredClone(this.map)
  }

  /** At start; a shortcut that another program holds stays in the map, where the settings page shows it. */
  registerAll(): void {
    for (const action of SHORTCUT_ACTIONS) this.register(action, this.map[action].shortcut)
    this.save()
  }

  /** Puts another shortcut in the place of the present one, which stays when the new one is refused. */
  registerShortcut(action: ShortcutAction, wanted: string): boolean {
    const accelerator = wanted.trim()
    if (!accelerator) {
      logger.info(`Empty shortcut provided for action ${action}`)
      return false
    }
    // Wayland takes keys back only all together
    this.system.unregisterAll()
    for (const other of SHORTCUT_ACTIONS) if (other !== action) this.register(other, this.map[other].shortcut)
    const previous = this.map[action].shortcut
    const isAccepted = this.register(action, accelerator)
    if (isAccepted) this.map[action].shortcut = accelerator
    else if (previous !== accelerator) this.register(action, previous)
    this.save()
    return isAccepted
  }

  private get map(): ShortcutMap {
    return (this.entries ??= this.loadUserShortcuts())
  }

  /** The system throws on a text that it can't read. Without its tool a shortcut is kept, but left to other programs. */
  private register(action: ShortcutAction, accelerator: string): boolean {
    const tool = this.findTool(action)
    let isAccepted = false
    try {
      isAccepted =
        isShortcut(accelerator) &&
        !this.system.isRegistered(accelerator) &&
        (!tool || this.system.register(accelerator, tool))
    } catch (error) {
      logger.info(`[快捷键] ${accelerator} 无法识别:`, error)
    }
    logger.info(`[快捷键] ${action}: ${accelerator} ${isAccepted ? '注册成功' : '注册失败'}`)
    return isAccepted
  }

  private save(): void {
    try {
      writeFileSync(`${this.file}.tmp`, JSON.stringify(this.map, null, 2))
      replaceFile(`${this.file}.tmp`, this.file)
    } catch (error) {
      logger.info('Failed to save shortcuts:', error)
      JsonStore.onUnsaved()
    }
  }

  private loadUserShortcuts(): ShortcutMap {
    const map = structuredClone(this.defaults)
    try {
      const stored = JSON.parse(readFileSync(this.file, 'utf8')) as Partial<Record<string, unknown>> | null
      for (const action of SHORTCUT_ACTIONS) {
        const entry = stored?.[action]
        if (isEntry(entry)) map[action] = { shortcut: entry.shortcut, name: entry.name }
      }
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') logger.info('Failed to load user shortcuts:', error)
    }
    return map
  }
}

const isEntry = (value: unknown): value is ShortcutEntry =>
  typeof (value as ShortcutEntry | null)?.shortcut === 'string' && typeof (value as ShortcutEntry).name === 'string'

function isShortcut(accelerator: string): boolean {
  const parts = accelerator.split('+')
  return parts.length >= 2 && parts.some((part) => MODIFIERS.includes(part)) && leavesTyping(accelerator)
}

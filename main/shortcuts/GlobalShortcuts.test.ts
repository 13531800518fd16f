/*
 * Runs the global shortcuts against a fake system and a real file in a temporary directory. Each
 * test gets a new path, system and set of tools, and may change them before it builds the object.
 * Results are read from the fake's registrations, the list of actions that ran, and the saved
 * file.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { JsonStore } from '../store/jsonStore'
import { getShortcutConfig, GlobalShortcuts } from './GlobalShortcuts'

vi.mock('../log/logger', () => ({ logger: { info: () => {} } }))

let file: string
let system: ReturnType<typeof createSystem>
const ran: string[] = []
let tools: Set<string>

/** Refuses what another program holds and throws, as the shell does, on what is no shortcut. */
function createSystem() {
  const registered = new Map<string, () => void>()
  const check = (accelerator: string): void => {
    // 'Ctrl+K' passes; 'Ctrl+Alt' throws, because more than one letter follows the last plus.
    if (!/\+[A-Z]$/.test(accelerator)) throw new TypeError('conversion failure')
  }
  return {
    registered,
    isRegistered: (accelerator: string) => (check(accelerator), registered.has(accelerator)),
    unregisterAll: () => registered.clear(),
    register(accelerator: string, press: () => void): boolean {
      check(accelerator)
      // Stands for a key held by another program: isRegistered knows nothing of it, and only the
      // attempt to register fails.
      if (accelerator === 'Ctrl+Q') return false
      registered.set(accelerator, press)
      return true
    },
  }
}

/**
 * False picks the defaults Alt+V and Alt+X. The tools are looked up at each registration, not when
 * the object is made.
 */
const create = () =>
  new GlobalShortcuts(file, getShortcutConfig(false), system, (action) =>
    tools.has(action) ? () => void ran.push(action) : undefined,
  )

beforeEach(() => {
  file = join(mkdtempSync(join(tmpdir(), 'shortcuts-')), 'shortcuts.json')
  system = createSystem()
  // The array is shared by all tests, so it is emptied in place.
  ran.length = 0
  tools = new Set(['show', 'screenshot'])
})

// 'Shift+K' would pass the fake system, so the class itself must refuse it. Alt+X is refused
// because the other action is registered again first. Blank text returns before anything is
// unregistered.
test.each([
  ['blanks around it', ' Ctrl+Shift+K ', 'Ctrl+Shift+K'],
  ['a modifier alone', 'Ctrl', 'Alt+V'],
  ['a letter alone', 'K', 'Alt+V'],
  ['a capital letter', 'Shift+K', 'Alt+V'],
  ['two modifiers that the system cannot read', 'Ctrl+Alt', 'Alt+V'],
  ['the shortcut of the other action', 'Alt+X', 'Alt+V'],
  ['one that another program holds', 'Ctrl+Q', 'Alt+V'],
  ['nothing', '  ', 'Alt+V'],
])('a shortcut with %s leaves one that works', (_why, wanted, active) => {
  const shortcuts = create()
  shortcuts.registerAll()
  expect(shortcuts.registerShortcut('show', wanted)).toBe(active !== 'Alt+V')
  expect(shortcuts.shortcuts.show.shortcut).toBe(active)
  // Sorted, because a change registers the other action first and so alters the order.
  expect([...system.registered.keys()].toSorted()).toEqual([active, 'Alt+X'].toSorted())
  // Pressing the key shows that the old shortcut was put back with its tool, not just its name.
  system.registered.get(active)?.()
  expect(ran).toEqual(['show'])
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual(shortcuts.shortcuts)
})

// 'null' is valid JSON and must not break the lookup of entries. The number 7 discards the whole
// entry, its name included.
test.each([
  ['damaged', '{"show": {"short', 'Alt+V'],
  ['of another kind', 'null', 'Alt+V'],
  ['with a shortcut that is no text', '{"show": {"shortcut": 7, "name": "x"}}', 'Alt+V'],
  ['with a choice and strangers', '{"show": {"shortcut": "Ctrl+J", "name": "x"}, "other": {}}', 'Ctrl+J'],
])('a file %s does not stop the set-up', (_why, text, active) => {
  writeFileSync(file, text)
  create().registerAll()
  expect([...system.registered.keys()]).toEqual([active, 'Alt+X'])
  // Registering saves the map at the end, so the damaged file is replaced and the unknown key is
  // gone.
  expect(Object.keys(JSON.parse(readFileSync(file, 'utf8')) as object)).toEqual(['show', 'screenshot'])
})

test('a shortcut without its tool is kept, and left to other programs', () => {
  tools.delete('screenshot')
  const shortcuts = create()
  shortcuts.registerAll()
  // True although nothing is registered: without a tool, a readable and free shortcut is accepted
  // and saved.
  expect(shortcuts.registerShortcut('screenshot', 'Ctrl+J')).toBe(true)
  expect([...system.registered.keys()]).toEqual(['Alt+V'])
  expect(shortcuts.shortcuts.screenshot.shortcut).toBe('Ctrl+J')
})

test('a choice that cannot be kept works, and the user hears that it will not last', () => {
  const tell = vi.spyOn(JsonStore, 'onUnsaved')
  // The parent of this path does not exist, so the write fails, while the registration before it
  // has already succeeded.
  file = join(file, 'nowhere')
  expect(create().registerShortcut('show', 'Ctrl+J')).toBe(true)
  expect(tell).toHaveBeenCalledOnce()
})

/** Holds the floors of README.md: it reads every import of the page program. */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'
import { expect, test } from 'vitest'

/**
 * From the ground up: a room, which is a folder beside this test, may import from its own row and
 * the rows before it.
 */
const floors = [
  ['shell'],
  ['conversationList', 'markdown', 'speech'],
  ['preview', 'uploads'],
  ['conversation'],
  ['answers'],
  'account agents chat downloads editor history media plugins settings slides space work'.split(' '),
  ['desk', 'windows'],
]
/**
 * shell gives 0 and conversation 3; a room in no row gives -1, which the first test reports.
 */
const floorOf = (room: string): number => floors.findIndex((rooms) => rooms.includes(room))

const root = import.meta.dirname
/**
 * Files directly in this folder have no separator in their path and are left out, as are tests.
 */
const modules = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter(
  (file) => file.includes(sep) && /\.tsx?$/.test(file) && !file.includes('.test.'),
)

/** Imports of other rooms, style sheets aside. A screen that is fetched when it is first shown needs no index. */
const imports = modules.flatMap((file) => {
  const text = readFileSync(join(root, file), 'utf8')
  // Finds relative paths in single quotes after from or import. The first group holds a bracket
  // only for a call such as import('./x').
  return [...text.matchAll(/(?:from|import)( ?\(?)\s*'(\.[^']+)'/g)].flatMap(([, call = '', path = '']) => {
    // In history/RenameDialog.tsx, '../shell/popups' becomes shell and popups, so inner is true;
    // '../conversationList' has one part, so inner is false.
    const target = relative(root, join(root, dirname(file), path)).split(sep)
    const [from, to] = [file.split(sep)[0]!, target[0]!]
    // A path that leaves this folder, such as one to shared, starts with '..' and isn't judged.
    return to === '..' || from === to || path.endsWith('.css')
      ? []
      : [{ file, from, to, inner: target.length > 1, lazy: call.includes('(') }]
  })
})
/**
 * A lazy import may skip the index but still can't reach a higher floor.
 */
const isAllowed = ({ from, to, inner, lazy }: (typeof imports)[number]): boolean =>
  floorOf(to) <= floorOf(from) && (!inner || lazy || to === 'shell')

test('every room stands on a floor', () => {
  const rooms = new Set(modules.map((file) => file.split(sep)[0]!))
  expect([...rooms].filter((room) => floorOf(room) < 0)).toEqual([])
})

test('a room uses the floors below it and its neighbours, and enters by their index.ts', () => {
  const offenders = imports.filter((one) => !isAllowed(one)).map(({ file, to }) => `${file} → ${to}`)
  expect(offenders).toEqual([])
})

test('neighbours never use each other in a ring', () => {
  const neighbours = (room: string): string[] =>
    imports.filter(({ from, to }) => from === room && floorOf(to) === floorOf(room)).map(({ to }) => to)
  // The starting room isn't put into seen, so it turns up there only if imports lead back to it.
  // seen also ends the walk in a ring.
  const reach = (room: string, seen = new Set<string>()): Set<string> => {
    for (const next of neighbours(room)) if (!seen.has(next)) reach(next, seen.add(next))
    return seen
  }
  expect(floors.flat().filter((room) => reach(room).has(room))).toEqual([])
})

test('no two modules differ by capital letters only: on Windows and macOS one would be taken for the other', () => {
  // The ending is cut off first, so Row.ts and row.tsx clash too.
  const names = modules.map((file) => file.replace(/\.tsx?$/, '').toLowerCase())
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([])
})

/** Reads every module of the host: how they use each other, and who makes windows. */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'
import { expect, test } from 'vitest'

const root = import.meta.dirname
const modules = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter(
  (file) => file.endsWith('.ts') && !file.includes('.test.'),
)
const read = (file: string): string => readFileSync(join(root, file), 'utf8')

/**
 * Finds the relative imports, type imports included, and turns each into a path below the root. A
 * path may mean a file or a folder with an index.ts, so both are tried and the existing ones kept.
 */
function importsOf(file: string): string[] {
  return [...read(file).matchAll(/from '(\.[^']+)'/g)].flatMap(([, path = '']) => {
    const target = relative(root, join(root, dirname(file), path))
    return [`${target}.ts`, join(target, 'index.ts')].filter((name) => existsSync(join(root, name)))
  })
}

test('no modules use each other in a ring', () => {
  const imports = new Map(modules.map((file) => [file, importsOf(file)]))
  const clear = new Set<string>()
  // Searches depth first; way holds the files from the start to here. Meeting b again after a, b,
  // c gives b, c, b.
  const findRing = (file: string, way: string[]): string[] | undefined => {
    if (way.includes(file)) return [...way.slice(way.indexOf(file)), file]
    if (clear.has(file)) return undefined
    for (const next of imports.get(file) ?? []) {
      const ring = findRing(next, [...way, file])
      if (ring) return ring
    }
    // Nothing reachable from this file leads into a ring, so later searches can stop here.
    clear.add(file)
    return undefined
  }
  for (const file of modules) expect(findRing(file, [])).toBeUndefined()
})

test('windows and views are made in one place, which asks for the facts that are easily forgotten', () => {
  const makers = modules.filter((file) => /new (BrowserWindow|WebContentsView)\b/.test(read(file)))
  // One entry for each file that makes them: a third file fails the test, even inside windows.
  expect(makers.map((file) => file.split(sep)[0])).toEqual(['windows', 'windows'])
})

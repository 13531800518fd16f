/** Builds of the application that lack some modules, to measure what those cost. */
import { cpSync, existsSync, readFileSync, rmSync } from 'node:fs'
import { join, relative } from 'node:path'
import { build as bundle } from 'esbuild'
import { build as buildPages } from 'vite'
import { build, dist, root } from '../scripts/prepare.mjs'

/** A copy beside the whole one; `DIST` with its name starts it. */
function copyBuild(name) {
  build()
  const copy = `${dist}-without-${name}`
  rmSync(copy, { recursive: true, force: true })
  cpSync(dist, copy, { recursive: true, preserveTimestamps: true })
  return { copy, DIST: relative(root, copy), remove: () => rmSync(copy, { recursive: true }) }
}

/** Without these features of the main window, as `main/features.ts` calls them. */
export async function buildWithoutFeatures(name, features) {
  const made = copyBuild(name)
  const nothing = {
    name: 'nothing',
    setup({ onLoad }) {
      onLoad({ filter: /main\/features\.ts$/ }, ({ path }) => {
        let contents = readFileSync(path, 'utf8')
        for (const feature of features) {
          const line = new RegExp(`^import { ${feature} } .*`, 'm')
          if (!line.test(contents)) throw new Error(`The main window has no feature ${feature}`)
          contents = contents.replace(line, `const ${feature} = () => []`)
        }
        return { contents, loader: 'ts' }
      })
    },
  }
  await bundle({
    entryPoints: [join(root, 'main/index.ts')],
    outdir: join(made.copy, 'main'),
    outExtension: { '.js': '.cjs' },
    bundle: true,
    platform: 'node',
    format: 'cjs',
    external: ['electron', 'node-screenshots'],
    loader: { '.png': 'dataurl', '.sh': 'text' },
    logLevel: 'warning',
    plugins: [nothing],
  })
  return made
}

/** With an empty place where this component of the page program stands. */
export async function buildWithoutComponent(name, file, component) {
  if (!existsSync(join(root, file))) throw new Error(`There is no ${file}`)
  const made = copyBuild(name)
  const nothing = {
    name: 'nothing',
    enforce: 'pre',
    load: (id) => (id === join(root, file) ? `export const ${component} = () => null` : undefined),
  }
  await buildPages({
    logLevel: 'warn',
    plugins: [nothing],
    build: { outDir: `../${made.DIST}/renderer` },
  })
  return made
}

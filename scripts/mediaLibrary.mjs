// Builds the media library for pages that know no build: a script, a module, and the module's types.
import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './prepare.mjs'

/** The oldest browsers that the library's own support check accepts. */
const TARGET = ['chrome74', 'edge80', 'firefox66', 'opera60', 'safari13']

/**
 * Both bundles write into one folder at the same time, so `emptyOutDir` stays false: emptying it
 * for one could delete the other's file.
 */
async function bundle(folder, entry, format, fileName) {
  // Loaded only here, so that `rtc.mjs` can import this module and install the packages before
  // Vite is needed.
  const { build } = await import('vite')
  const lib = { entry, formats: [format], name: 'TELVO', fileName: () => fileName }
  await build({
    configFile: false,
    publicDir: false,
    root: `${root}/rtc`,
    logLevel: 'warn',
    build: { outDir: folder, emptyOutDir: false, target: TARGET, lib },
  })
}

function writeTypes(folder) {
  const types = `${folder}/types`
  const options = { target: 'ES2023', module: 'ESNext', moduleResolution: 'bundler', types: 'vite/client' }
  // Each option becomes two arguments: `target` gives `--target`, `ES2023`.
  const flags = Object.entries(options).flatMap(([name, value]) => [`--${name}`, value])
  // With the checkout as `rootDir`, `rtc/index.ts` is declared in `types/rtc/index.d.ts`, the
  // place that `telvo.d.mts` points to.
  const places = ['--rootDir', root, '--outDir', types]
  const files = ['index.ts', 'players/videoTracks.d.ts'].map((file) => `${root}/rtc/${file}`)
  const kind = ['--ignoreConfig', '--strict', '--skipLibCheck', '--declaration', '--emitDeclarationOnly']
  const compiler = `${root}/node_modules/typescript/bin/tsc`
  execFileSync(process.execPath, [compiler, ...kind, ...flags, ...places, ...files], { cwd: root, stdio: 'inherit' })
  // strict resolutions want the whole name
  for (const name of readdirSync(types, { recursive: true })) {
    if (!name.endsWith('.d.ts')) continue
    const file = join(types, name)
    // Turns `from './room'` into `from './room.js'`; names of packages don't begin with a dot and
    // stay as they are.
    writeFileSync(file, readFileSync(file, 'utf8').replace(/((?:from |import\()['"]\.[^'"]+)(['"])/g, '$1.js$2'))
  }
  writeFileSync(`${folder}/telvo.d.mts`, "export * from './types/rtc/index.js'\n")
}

export async function buildMediaLibrary(folder = join(root, 'dist/rtc')) {
  // The types follow once both bundles are written; a bundle that fails rejects before `tsc`
  // starts.
  await Promise.all([bundle(folder, 'script.ts', 'iife', 'telvo.js'), bundle(folder, 'index.ts', 'es', 'telvo.mjs')])
  writeTypes(folder)
  return folder
}

// Builds everything that runs into dist/: host, bridge scripts, page program, local service, stand-in for the shell.
import { copyFileSync, cpSync } from 'node:fs'
import { resolve } from 'node:path'
import { build } from 'esbuild'
import { build as buildPages } from 'vite'

// DIST names another output folder, so that several builds can stand side by side
const dist = process.env.DIST || 'dist'

const node = {
  bundle: true,
  platform: 'node',
  target: 'node20',
  format: 'cjs',
  external: ['electron', 'node-screenshots'],
  outExtension: { '.js': '.cjs' },
  sourcemap: true,
  logLevel: 'warning',
}

/** `import text from 'text:./file.ts'`: a bundled script or style sheet as text, for what the stand-in puts into pages. */
const bundledTexts = {
  name: 'bundled-texts',
  setup({ onResolve, onLoad }) {
    onResolve({ filter: /^text:/ }, ({ path, resolveDir }) => ({
      path: resolve(resolveDir, path.replace('text:', '')),
      namespace: 'text',
    }))
    onLoad({ filter: /./, namespace: 'text' }, async ({ path }) => {
      const options = { bundle: true, write: false, format: 'iife', target: 'chrome140', logLevel: 'warning' }
      const { outputFiles } = await build({ ...options, entryPoints: [path] })
      return { contents: outputFiles[0].text, loader: 'text' }
    })
  },
}

/** Loaded before the stand-in, which must find the same instance. */
const earlyBundle = {
  name: 'early-bundle',
  setup({ onResolve }) {
    onResolve({ filter: /\/early$/ }, () => ({ path: './early.cjs', external: true }))
  },
}

async function buildDesktop() {
  const outdir = `${dist}/desktop`
  await Promise.all([
    build({ ...node, entryPoints: ['desktop/index.ts'], outdir, plugins: [bundledTexts, earlyBundle] }),
    build({ ...node, entryPoints: ['desktop/early.ts'], outdir }),
  ])
  // the host is started with this file in front, and finds the stand-in beside it
  copyFileSync('desktop/hook.cjs', `${dist}/desktop/hook.cjs`)
}

/** The media server is large, and only films need it. */
const stageBundle = {
  name: 'stage-bundle',
  setup({ onResolve }) {
    onResolve({ filter: /\/stage$/ }, () => ({ path: './stage.cjs', external: true }))
  },
}

async function buildService() {
  const outdir = `${dist}/service`
  await Promise.all([
    build({ ...node, entryPoints: ['service/index.ts'], outdir, plugins: [stageBundle] }),
    build({ ...node, entryPoints: ['service/films/stage.ts'], outdir }),
  ])
  cpSync('service/files/samples', `${dist}/service/samples`, { recursive: true })
}

const only = process.argv.slice(2)
const wanted = (part) => only.length === 0 || only.includes(part)

await Promise.all([
  // the host's few icons and its shell script travel inside its bundle
  wanted('main') &&
    build({
      ...node,
      entryPoints: ['main/index.ts'],
      outdir: `${dist}/main`,
      loader: { '.png': 'dataurl', '.sh': 'text' },
    }),
  // a sandboxed bridge script can't load other files: each is one file
  wanted('bridge') &&
    build({
      ...node,
      platform: 'browser',
      sourcemap: false,
      entryPoints: ['tab', 'index', 'settings', 'capture'].map((name) => `bridge/${name}.ts`),
      outdir: `${dist}/bridge`,
    }),
  wanted('service') && buildService(),
  wanted('desktop') && buildDesktop(),
  wanted('renderer') && buildPages({ logLevel: 'warn', build: { outDir: `../${dist}/renderer` } }),
])

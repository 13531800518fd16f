import { cpSync } from 'node:fs'
import { join } from 'node:path'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

/** What PDF files may need besides the code that draws them: 3 MB, of which each file takes a little. */
function pdfFolders(): Plugin {
  let outDir = ''
  return {
    name: 'pdf-folders',
    apply: 'build',
    configResolved: (config) => void (outDir = join(config.root, config.build.outDir)),
    writeBundle() {
      for (const folder of ['cmaps', 'standard_fonts', 'wasm'])
        cpSync(`node_modules/pdfjs-dist/${folder}`, join(outDir, 'pdf', folder), { recursive: true })
    },
  }
}

/** Every window would load the whole package of forms, 14 KB compressed, for the one context that dialogs need of it. */
const formContextAlone: Plugin = {
  name: 'form-context-alone',
  apply: 'build',
  enforce: 'pre',
  resolveId(source, importer) {
    if (source !== '@rc-component/form' || !importer?.endsWith('/antd/es/form/context.js')) return null
    return this.resolve('@rc-component/form/es/FormContext', importer, { skipSelf: true })
  },
}

const inRenderer = (files: string[]) => (id: string) => files.some((file) => id.endsWith(`/renderer/${file}`))
const isDeskScreen = inRenderer(['account/NewHome.tsx', 'desk/Desk.tsx', 'desk/WorkbenchDeskPage.tsx'])

const isProgram = inRenderer(['program.tsx'])

/** What people wait for: these pages fetch their screens beside the program, by the first word of their hash. */
const PRELOADED = { desk: isDeskScreen, settings: inRenderer(['settings/index.ts']) }

const preloadScreens: Plugin = {
  name: 'preload-screens',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const filesOf = (isScreen: (id: string) => boolean): string[] => {
        const files = new Set<string>()
        const add = (file: string): void => {
          const chunk = bundle[file]
          if (chunk?.type !== 'chunk' || chunk.isEntry || files.has(file)) return
          files.add(file)
          for (const imported of chunk.imports) add(imported)
        }
        for (const [file, chunk] of Object.entries(bundle))
          if (chunk.type === 'chunk' && chunk.moduleIds.some(isScreen)) add(file)
        return [...files]
      }
      const screens = Object.fromEntries(Object.entries(PRELOADED).map(([name, isScreen]) => [name, filesOf(isScreen)]))
      const program = filesOf(isProgram).map((href) => `<link rel="modulepreload" href="${href}">`)
      const children = `for (const href of ${JSON.stringify(screens)}[/^#\\/?(\\w+)/.exec(location.hash)?.[1]] ?? [])
        document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))`
      // before the style sheet, for which a script after it would wait
      const before = [...program, `<script>${children}</script>`].join('\n    ')
      return html.replace('<script type="module"', (entry) => `${before}\n    ${entry}`)
    },
  },
}

export default defineConfig({
  root: 'renderer',
  // relative addresses: the built pages are loaded from files
  base: './',
  plugins: [react(), formContextAlone, pdfFolders(), preloadScreens],
  build: {
    outDir: '../dist/renderer',
    emptyOutDir: true,
    // the Chromium of the desktop shell
    target: 'chrome140',
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 1500,
    cssCodeSplit: false,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: 'early', tags: ['$initial'], priority: 4 },
            { name: 'program', test: isProgram, priority: 3 },
            { name: 'parts', minShareCount: 12, priority: 2 },
            { name: 'desk', test: isDeskScreen, priority: 1 },
          ],
        },
      },
      treeshake: {
        // a room's index.ts names all that others may use, as do those of the packages below antd, which don't say so
        // themselves; a page loads only what it takes from there
        moduleSideEffects: (id) =>
          !(id.includes('/node_modules/') ? /\/@rc-component\// : /\/renderer\/.*\/[^/]+\.tsx?$/).test(id),
      },
    },
  },
})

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

/** What the desk's page fetches beside the entry: people wait for it at the start. */
const DESK = ['account/NewHome.tsx', 'desk/Desk.tsx', 'desk/WorkbenchDeskPage.tsx']
const isDeskScreen = (id: string): boolean => DESK.some((screen) => id.endsWith(`/renderer/${screen}`))

const preloadDesk: Plugin = {
  name: 'preload-desk',
  transformIndexHtml: {
    order: 'post',
    handler(_html, { bundle = {} }) {
      const files = new Set<string>()
      const add = (file: string): void => {
        const chunk = bundle[file]
        if (chunk?.type !== 'chunk' || chunk.isEntry || files.has(file)) return
        files.add(file)
        for (const imported of chunk.imports) add(imported)
      }
      for (const [file, chunk] of Object.entries(bundle))
        if (chunk.type === 'chunk' && chunk.moduleIds.some(isDeskScreen)) add(file)
      const children = `if (/^#\\/?desk$/.test(location.hash))
        for (const href of ${JSON.stringify([...files])})
          document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))`
      // before the style sheet, for which a script after it would wait
      return files.size > 0 ? [{ tag: 'script', children, injectTo: 'head-prepend' }] : []
    },
  },
}

export default defineConfig({
  root: 'renderer',
  // relative addresses: the built pages are loaded from files
  base: './',
  plugins: [react(), pdfFolders(), preloadDesk],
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
            { name: 'program', tags: ['$initial'], priority: 3 },
            { name: 'parts', minShareCount: 12, priority: 2 },
            { name: 'desk', test: isDeskScreen, priority: 1 },
          ],
        },
      },
      treeshake: {
        // a room's index.ts names all that others may use; a page loads only what it takes from there
        moduleSideEffects: (id) => !/\/renderer\/.*\/[^/]+\.tsx?$/.test(id) || id.includes('node_modules'),
      },
    },
  },
})

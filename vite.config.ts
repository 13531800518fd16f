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

export default defineConfig({
  root: 'renderer',
  // relative addresses: the built pages are loaded from files
  base: './',
  plugins: [react(), pdfFolders()],
  build: {
    outDir: '../dist/renderer',
    emptyOutDir: true,
    // the Chromium of the desktop shell
    target: 'chrome140',
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      treeshake: {
        // a room's index.ts names all that others may use; a page loads only what it takes from there
        moduleSideEffects: (id) => !/\/renderer\/.*\/[^/]+\.tsx?$/.test(id) || id.includes('node_modules'),
      },
    },
  },
})

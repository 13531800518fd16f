import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  root: 'renderer',
  // relative addresses: the built pages are loaded from files
  base: './',
  plugins: [react()],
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

// npm run rtc: two people in a room of the media library, with a media server of their own.
// npm run rtc -- build: only the library, for any page, in dist/rtc.
import { buildMediaLibrary } from './mediaLibrary.mjs'
import { installPackages, root, runCommand } from './prepare.mjs'

await runCommand(async () => {
  installPackages()
  const library = await buildMediaLibrary()
  if (process.argv.includes('build')) {
    console.log(`• The media library: ${library}`)
    return
  }
  const { createServer } = await import('vite')
  let media
  const pages = await createServer({
    configFile: false,
    root: `${root}/rtc/demo`,
    // the pages load the script as any other page does
    publicDir: library,
    cacheDir: `${root}/node_modules/.vite-rtc`,
    logLevel: 'warn',
    server: { host: '127.0.0.1', fs: { allow: [root] } },
    plugins: [
      {
        name: 'tell-media-server',
        configureServer: ({ middlewares }) =>
          void middlewares.use('/media-server', (_request, response) => response.end(media.address)),
      },
    ],
  })
  const { MediaServer } = await pages.ssrLoadModule(`${root}/service/media/MediaServer.ts`)
  media = new MediaServer()
  await Promise.all([media.listen(), pages.listen()])
  console.log(`• Two people in a room: http://127.0.0.1:${pages.httpServer.address().port}/ (Ctrl+C ends it)`)
  if (process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY) pages.openBrowser()
})

/*
 * Builds the media library into a temporary folder and uses the result as a foreign page would:
 * once as a script in a browser, once as a typed module under the TypeScript compiler. Both tests
 * read the folder that beforeAll fills, and the first also needs the stage with its server and
 * pages. Afterwards the folder is removed and the stage closed.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildMediaLibrary } from '../../scripts/mediaLibrary.mjs'
import type { TELVO as Library } from '../index'
import { openStage, sees, type Stage } from './stage'

let stage: Stage
let folder: string
beforeAll(async () => {
  // Neither needs the other, so they run side by side. Only the stage is kept, as the build leaves
  // its result in the folder.
  folder = mkdtempSync(join(tmpdir(), 'media-library-'))
  ;[stage] = await Promise.all([openStage(), buildMediaLibrary(folder)])
})
afterAll(async () => {
  rmSync(folder, { recursive: true })
  await stage.close()
})

test('a script tag is enough, in older browsers too', async () => {
  const [sender, watcher] = [await stage.openPage(), await stage.openPage()]
  await watcher.evaluate((server) => tools.watchRoom(server, 'ben', 'script'), stage.server.address)
  await sender.evaluate(() => {
    // Taken away in the sender's page alone and before the script tag is added, so the library has
    // to load, join and publish without them. The watcher's page keeps them all.
    for (const [owner, names] of [
      [AbortSignal, ['any', 'timeout']],
      [AbortSignal.prototype, ['throwIfAborted', 'reason']],
      [Array.prototype, ['toSpliced', 'findLastIndex', 'findLast', 'at']],
      [String.prototype, ['replaceAll']],
      [Object, ['hasOwn']],
    ] as const)
      for (const name of names) delete (owner as unknown as Record<string, unknown>)[name]
  })
  await sender.addScriptTag({ path: join(folder, 'telvo.js') })
  await sender.evaluate(async (wsUrl) => {
    const { TELVO } = globalThis as unknown as { TELVO: typeof Library }
    const client = TELVO.createClient({ wsUrl, userId: 'anna', sdkAppId: 'page', userSig: 'signature' })
    await client.join({ roomId: 'script' })
    const stream = TELVO.createStream({ userId: 'anna' })
    await stream.setVideoProfile('480p')
    await stream.initialize(tools.drawSample().stream)
    await client.publish(stream)
  }, stage.server.address)
  await sees(watcher, 'anna')
})

test('the module has types, by both ways of finding them', () => {
  const page = join(folder, 'page.mts')
  // The page lies beside the built files, so ./telvo.mjs is the fresh build. The directive before
  // client.on('nothing') is a check too: if the types allowed that event, the compiler would
  // report the directive as unused.
  writeFileSync(
    page,
    `import { RTC_ERROR_CODES, RtcError, TELVO, type RemoteStream } from './telvo.mjs'
    const client = TELVO.createClient({ wsUrl: 'media.example', userId: 'anna', sdkAppId: 'page' })
    client.on('stream-added', ({ stream }: { stream: RemoteStream }) => client.subscribe(stream))
    client.on('error', (error: RtcError) => error.code === RTC_ERROR_CODES.PLAY_NOT_ALLOWED)
    // @ts-expect-error -- there is no such event
    client.on('nothing', () => {})`,
  )
  const compiler = 'node_modules/typescript/bin/tsc'
  const flags = ['--ignoreConfig', '--noEmit', '--strict', '--target', 'es2022', '--lib', 'es2022,dom,dom.iterable']
  for (const [module, resolution] of [
    ['esnext', 'bundler'],
    ['nodenext', 'nodenext'],
  ] as const) {
    const ways = ['--module', module, '--moduleResolution', resolution, '--types', '']
    // the compiler's complaints stand in the error
    expect(execFileSync(process.execPath, [compiler, ...flags, ...ways, page], { encoding: 'utf8' })).toBe('')
  }
})

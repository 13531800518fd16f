/*
 * Runs copyImage with real temporary files but a fake clipboard and, for most calls, a fake
 * download. Image bytes are simply the address as text, so what lands in the copied list tells
 * which call wrote it.
 */
import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { setTimeout } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { copyImage } from './copyImage'

const copied = vi.hoisted(() => [] as string[])
vi.mock('../log/logger')
vi.mock('electron', () => ({
  nativeImage: { createFromBuffer: (bytes: Buffer) => ({ isEmpty: () => bytes.length === 0, toPNG: () => bytes }) },
  ClipboardItem: class {
    constructor(readonly items: Record<string, Blob>) {}
  },
  clipboard: {
    write: async ([item]: { items: Record<string, Blob> }[]) => copied.push(await item!.items['image/png']!.text()),
  },
}))

test('images that are copied at the same time do not mix, and leave no file behind', async () => {
  const files: string[] = []
  const download = async (address: string, file: string): Promise<void> => {
    files.push(file)
    await writeFile(file, address)
    // Keeps both files in place for a while, so that the two copies overlap.
    await setTimeout(20)
  }
  await Promise.all([copyImage('one', download), copyImage('two', download)])
  expect(copied.toSorted()).toEqual(['one', 'two'])
  await expect(copyImage('', download)).rejects.toThrow('clipboard_image_empty')
  // Uses the real download: the https module refuses this protocol before any request is made.
  await expect(copyImage('http://site.test/a.png')).rejects.toThrow('http:')
  expect(files.filter((file) => existsSync(file))).toEqual([])
})

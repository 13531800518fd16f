/** Documents of 100,000 characters in the writing editor, against short ones. */
import { smoothRows, withPage } from './answers.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 11
/** The first one also pays for the way to its place. */
const KEYS = 5

/** Middle times with a short and a long document, by turns, so that whatever else the machine does slows both. */
async function compare(page) {
  const times = { short: { open: [], type: [] }, long: { open: [], type: [] } }
  for (let round = 0; round < ROUNDS; round++)
    for (const [name, { open, type }] of Object.entries(times)) {
      open.push(await page.evaluate((one) => window.bench.open(one), name))
      await page.waitForTimeout(1000) // until the rest of the document has come, too
      for (let key = 0; key < KEYS; key++) type.push(await page.evaluate(() => window.bench.type()))
    }
  return Object.values(times).flatMap(({ open, type }) => [middle(open), middle(type)])
}

/** The middle time of a key in the open text where no editor has a hand in it. */
async function typeBare(page) {
  await page.evaluate(() => window.bench.leaveToBrowser())
  const times = []
  for (let key = 0; key < ROUNDS * KEYS; key++) times.push(await page.evaluate(() => window.bench.pressKey()))
  return middle(times)
}

/** The middle time of comparing two long versions. */
async function compareVersions(page, change) {
  const times = []
  for (let round = 0; round < 5; round++)
    times.push(await page.evaluate((one) => window.bench.compareVersions(one), change))
  return middle(times)
}

export const measureEditor = () =>
  withPage(async (measure, page) => {
    const [openShort, typeShort, openLong, typeLong] = await compare(page)
    const [word, all] = [await compareVersions(page, 'word'), await compareVersions(page, 'all')]
    const bare = await typeBare(page)
    const used = await measure('use')
    const streamed = await measure('stream')
    return [
      ['First text of a short document', `${openShort.toFixed(0)} ms`, ''],
      ['First text of a long document', `${openLong.toFixed(0)} ms`, openLong <= 1.5 * openShort],
      ['A key in a short document', `${typeShort.toFixed(1)} ms`, ''],
      ['The same in the middle of a long one, by the browser alone', `${bare.toFixed(1)} ms`, ''],
      ['A key in the middle of a long one', `${typeLong.toFixed(1)} ms`, typeLong <= 1.5 * bare],
      ['Two long versions compared that differ in a word', `${word.toFixed(0)} ms`, word <= 1_000],
      ['Two that differ in every paragraph', `${all.toFixed(0)} ms`, all <= 1_000],
      smoothRows('opened, typed in and saved', used)[0],
      ...smoothRows('written by the assistant', streamed),
    ]
  }, 'editor.html')

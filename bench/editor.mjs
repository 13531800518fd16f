/** Documents of 100,000 characters in the writing editor, against short ones. */
import { smoothRows, withPage } from './answers.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 11

/** Middle times with a short and a long document, by turns, so that whatever else the machine does slows both. */
async function compare(page) {
  const times = { short: { open: [], type: [] }, long: { open: [], type: [] } }
  for (let round = 0; round < ROUNDS; round++)
    for (const [name, { open, type }] of Object.entries(times)) {
      open.push(await page.evaluate((one) => window.bench.open(one), name))
      type.push(await page.evaluate(() => window.bench.type()))
    }
  return Object.values(times).flatMap(({ open, type }) => [middle(open), middle(type)])
}

export const measureEditor = () =>
  withPage(async (measure, page) => {
    const [openShort, typeShort, openLong, typeLong] = await compare(page)
    const used = await measure('use')
    const streamed = await measure('stream')
    return [
      ['First text of a short document', `${openShort.toFixed(0)} ms`, ''],
      ['First text of a long document', `${openLong.toFixed(0)} ms`, openLong <= 1.5 * openShort],
      ['A key in a short document', `${typeShort.toFixed(1)} ms`, ''],
      ['A key in the middle of a long one', `${typeLong.toFixed(1)} ms`, typeLong <= 2 * typeShort],
      ...smoothRows('opened, typed in and saved', used),
      ...smoothRows('written by the assistant', streamed),
    ]
  }, 'editor.html')

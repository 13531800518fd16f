/** The writing editor's assistant: its answers against those of the chat, and its articles. */
import { smoothRows, withPage } from './answers.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 11

export async function measureAssistant() {
  // The chat runs in a browser of its own, closed before the editor's opens. It gives the script
  // time that the editor's answer is held against.
  const inChat = await withPage((measure) => measure('stream'))
  return withPage(async (measure, page) => {
    // The keys are the numbers of messages. As object keys they become strings, hence `Number` in
    // the page, and they come in ascending order, which `short` and `long` below rely on.
    const times = { 10: [], 1000: [] }
    for (let round = 0; round < ROUNDS; round++)
      for (const [count, known] of Object.entries(times))
        known.push(await page.evaluate((wanted) => window.bench.open(Number(wanted)), count))
    const [short, long] = Object.values(times).map(middle)
    // `measure` loads the page anew, so neither stream carries anything over from the openings
    // above.
    const answer = await measure('stream')
    const article = await measure('streamArticle')
    return [
      ['Editor opened with 10 messages', `${short.toFixed(0)} ms`, ''],
      ['Editor opened with 1,000 messages', `${long.toFixed(0)} ms`, long <= 1.5 * short],
      ['Script time of a long answer in the chat', `${inChat.script.toFixed(0)} ms`, ''],
      [
        'Script time of the same beside the document',
        `${answer.script.toFixed(0)} ms`,
        answer.script <= 1.2 * inChat.script,
      ],
      ...smoothRows('a long article written into the document', article),
    ]
  }, 'assistant.html')
}

// npm run bench: what people wait for, in figures. With names behind it, only these parts: npm run bench -- start task
import { loadavg } from 'node:os'
import { measureAgents } from './agents.mjs'
import { measureAnswer, measureConversations, measureOlder, measureReport, measureTask } from './answers.mjs'
import { measureAssistant } from './assistant.mjs'
import { measureComposer } from './composer.mjs'
import { measureEditor } from './editor.mjs'
import { measureFiles } from './files.mjs'
import { measureFilms } from './films.mjs'
import { measureHistory } from './history.mjs'
import { measureLists } from './lists.mjs'
import { measureMedia } from './media.mjs'
import { measureOpening } from './open.mjs'
import { measureQuickTools } from './quickTools.mjs'
import { measureSettings } from './settings.mjs'
import { measureSlides } from './slides.mjs'
import { measureSpace } from './space.mjs'
import { measureStart } from './start.mjs'
import { measureUploads } from './uploads.mjs'

/** Each answers rows of a name, a value, and whether that is good ("" where there is no limit). */
const parts = {
  start: measureStart,
  answer: measureAnswer,
  task: measureTask,
  composer: measureComposer,
  older: measureOlder,
  report: measureReport,
  conversations: measureConversations,
  opening: measureOpening,
  settings: measureSettings,
  quickTools: measureQuickTools,
  media: measureMedia,
  films: measureFilms,
  uploads: measureUploads,
  files: measureFiles,
  lists: measureLists,
  history: measureHistory,
  agents: measureAgents,
  space: measureSpace,
  editor: measureEditor,
  assistant: measureAssistant,
  slides: measureSlides,
}

const wanted = process.argv.slice(2)
const unknown = wanted.filter((name) => !(name in parts))
if (unknown.length > 0) {
  console.error(`There is no part ${unknown.join(', ')}. The parts: ${Object.keys(parts).join(', ')}`)
  process.exit(2)
}
for (const name of wanted.length > 0 ? wanted : Object.keys(parts)) {
  // a part leaves it behind, and the next one would be built for development
  delete process.env.NODE_ENV
  console.log(`${name} (load of the machine: ${loadavg()[0].toFixed(1)})`)
  for (const [what, value, good] of await parts[name]()) {
    console.log(`${good === '' ? ' ' : good ? '✓' : '✗'} ${what}: ${value}`)
    if (good === false) process.exitCode = 1
  }
}

/*
 * Finds the scripted steps that carry out a task. The question is searched for the words of the
 * samples, the topic taken from it is put into the sample found, and readSteps makes steps of the
 * text. Steps for the selected skills and attachments are put in front. A question with the
 * long-task word skips all this and gets generated stages instead.
 */
import type { SkillSelection, TaskAttachment } from '../../shared/service/taskAssistant'
import { type AnswerStep, readSteps } from '../answers/steps'
import allTools from './samples/allTools.txt'
import general from './samples/general.txt'
import pictures from './samples/pictures.txt'
import report from './samples/report.txt'
import slides from './samples/slides.txt'
import table from './samples/table.txt'
import tidy from './samples/tidy.txt'
import webPage from './samples/webPage.txt'

interface Task {
  question: string
  attachments: TaskAttachment[]
  skills: SkillSelection[]
}

/** In this order: the first one with a word that occurs in the question is carried out. */
const SAMPLES = [allTools, tidy, slides, pictures, webPage, table, report].map((text) => {
  // The first line holds the words, parted by single blanks, and the rest is the source. A doubled
  // blank would give an empty word, which occurs in any question.
  const end = text.indexOf('\n')
  return { words: text.slice('=== words '.length, end).split(' '), source: text.slice(end + 1) }
})

const LONG_TASK = '长任务'
const TOPIC_LENGTH = 40
/** 40 KB: more than any page shows at once. */
const HUGE_LINES = 800

export function chooseTask({ question, attachments, skills }: Task): AnswerStep[] {
  // Tested before the samples, so it wins over their words; skills and attachments add no steps
  // here.
  if (question.includes(LONG_TASK)) return longTask()
  const sample = SAMPLES.find(({ words }) => words.some((word) => question.includes(word)))
  const topic = topicOf(question)
  const steps = readSteps(fill(sample?.source ?? general, topic))
  // The sample's own steps stay at the end, because placeSteps and cutTask read from the last step
  // whether there is a final answer or a failure.
  return [...skills.map(viewSkill), ...attachments.map(readAttachment), ...steps]
}

/** The user's own words for it, fit for a title and for the name of a file. */
function topicOf(question: string): string {
  // 帮我写一份老街夜市的调研报告 becomes 老街夜市的调研报告. The speed has to go first: in front of the request it would
  // keep the opening words from matching, and its question mark would end the first sentence.
  const wish = question
    .replace(/\?speed=[\d.]+/, '')
    .replace(
      /^(请|麻烦)?(你)?(帮|为|替|给)?(我|我们)?(写|做|生成|整理|设计|制作|准备)?(一份|一篇|一个|一套|个|份)?/,
      '',
    )
  const [first = ''] = wish.split(/[。！？!?\n]/)
  const name = first.replace(/[\\/:*?"<>|{}\s]+/g, ' ').trim()
  // Array.from counts whole code points, so the cut can't split a surrogate pair. A question that
  // leaves nothing over gets the fixed name.
  return Array.from(name).slice(0, TOPIC_LENGTH).join('') || '任务清单'
}

/**
 * The replacements are functions so that a `$&` in the topic is taken literally, and so that the
 * huge result is built just when its marker occurs.
 */
const fill = (source: string, topic: string) =>
  source.replaceAll('{topic}', () => topic).replace('=== huge\n', () => `=== tool custom_log 0.6\n${hugeResult()}\n`)

function hugeResult(): string {
  const lines = Array.from(
    { length: HUGE_LINES },
    (_, line) => `${line + 1} 检查第 ${line + 1} 个文件：没有发现问题，用时 ${line % 9} 毫秒`,
  )
  // Stringify escapes the line breaks, which keeps 800 lines of output on one line of the sample
  // source.
  return JSON.stringify({ input: {}, result: { output: lines.join('\n') } })
}

const viewSkill = ({ name, displayname, type }: SkillSelection): AnswerStep => ({
  kind: 'tool',
  name: type === 'mcp' ? `${name}_query` : 'skill_view',
  seconds: 0.5,
  input: { name: displayname ?? name },
  result: { name: displayname ?? name, description: '已读取说明，接下来按它的做法进行。' },
})

const readAttachment = ({ filename, mimeType, storageKey }: TaskAttachment): AnswerStep => ({
  kind: 'tool',
  name: 'read_file',
  seconds: 0.7,
  input: { path: filename },
  result: { path: filename, mimeType, storageKey, message: '已读取附件' },
})

/** 3,000 small events: three stages of a thousand pieces each. */
function longTask(): AnswerStep[] {
  const stages = ['抄写第一部分', '抄写第二部分', '抄写第三部分']
  return stages.flatMap((title, stage): AnswerStep[] => {
    // Each line ends in a break and is joined with another, so the lines become paragraphs of
    // their own, numbered 1.001 to 3.155.
    const lines = Array.from(
      { length: 155 },
      (_, line) => `${stage + 1}.${String(line + 1).padStart(3, '0')} 钟声走过屋顶，落在还没有醒来的街上。\n`,
    )
    const call: AnswerStep = {
      kind: 'tool',
      name: 'read_file',
      seconds: 0.5,
      input: { path: `第${stage + 1}部分.txt` },
      result: { lines: 155 },
    }
    // The third text is the last step, so placeSteps takes it for the final answer and leaves its
    // stage off; the third title travels with the tool call alone.
    return [{ kind: 'stage', title }, call, { kind: 'text', text: lines.join('\n') }]
  })
}

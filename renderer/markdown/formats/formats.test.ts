/*
 * Checks the format helpers with small inputs whose results can be worked out by hand. Numerals,
 * heading ids, chapter trees and learning steps are tested alone first. The central test then
 * sends frames through the live reader, stores what it kept and reads that back with
 * handleJsonAnswer, so the two sides must agree on the frame form. The rest covers unreadable
 * input, thinking frames and memory fences, where null means that nothing was taken.
 */
import { expect, test, vi } from 'vitest'
import { getHeadingId, parseChineseNumeral } from '../headingIds'
import { createChapterTreeBuilder } from './chapterTree'
import { transDeepReportData, type DeepReportFrame, type DeepReportFrameSet } from './deepReport'
import { handleJsonAnswer } from './deepReportAnswer'
import { transformLearningData, type LearningStep } from './learning'
import { applyMemoryFence } from './memoryFence'
import { applyO1Reasoning, transformMathThinkData } from './reasoning'

// In the fourth row the units add 100 and 2 × 10, and the last digit adds 3 × 1. The empty text
// totals 0, which falls back to 1.
test.each([
  ['三十五', 35],
  ['十', 10],
  ['十二', 12],
  ['一百二十三', 123],
  ['', 1],
])('the numeral %j is %i', (text, number) => expect(parseChineseNumeral(text)).toBe(number))

// The id ends in the title's last two characters. The first title has no leading number, so the
// default position 0 is used; in the second the dots are dropped, giving 231.
test.each([
  ['Abstract xy', 'heading-0-xy'],
  ['2.3.1 介绍', 'heading-231-介绍'],
  ['十二、总结', 'heading-12-总结'],
])('the heading %j has the id %j', (title, id) => expect(getHeadingId(title)).toBe(id))

// The fifth chapter, of level 4, lands under the third, of level 3, although a chapter of level 2
// came in between.
test('chapters find their parents in the order in which they arrive', () => {
  const tree = createChapterTreeBuilder()
  for (const [index, level] of [1, 2, 3, 2, 4].entries()) tree.addChapter({ id: index + 1, level, title: `# ${level}` })
  // Turns a node into its id followed by its children's lists, so nesting shows as brackets.
  const outline = (node = tree.getTree()): unknown => [node?.id, ...(node?.subChapters.map(outline) ?? [])]
  expect(outline()).toEqual([1, [2, [3, [5]]], [4]])
  expect(tree.getTree()?.title).toBe('1')
})

/**
 * Supplies a chapter title, since a step without one would be ignored and leave no chapter to look
 * at.
 */
const step = (fields: LearningStep): LearningStep => ({ chapterTitle: 'a', ...fields })
// The first row stays one entry because queries and results fill gaps beside the thought. In the
// second the thought is already there, so a new entry starts. Results alone never make an entry
// full, so the third row merges.
test.each<[string, LearningStep[], number]>([
  ['thinking, queries and results are one entry', [{ thinking: 't' }, { sq: ['q'] }, { search: [1] }], 1],
  ['a second thought begins another', [{ thinking: 't' }, { thinking: 'u' }], 2],
  ['results add up', [{ search: [1] }, { search: [2] }], 1],
])('%s', (_what, steps, entries) =>
  expect(transformLearningData(steps.map(step))[0]?.thinkingObj).toHaveLength(entries),
)

// Confirm and content come in two pieces each, to show that the pieces are joined before they are
// stored.
test('a report that streamed is read back from its stored frames', () => {
  const frames: DeepReportFrame[] = [
    { type: 'deep_report_confirm', data: { confirm: { content: '好' } } },
    { type: 'deep_report_confirm', data: { confirm: { content: '的' } } },
    { type: 'deep_report_outline', data: { outline: { thinking: '想', chapter: { id: 1, level: 1, title: '# 书' } } } },
    { type: 'deep_report_learning', data: { learning: step({ search: [7], CompletedTasks: 1, totalTasks: 4 }) } },
    { type: 'deep_report_content', data: { content: { content: '正' } } },
    { type: 'deep_report_content', data: { content: { content: '文' } } },
    { type: 'reasoning', data: '因' },
    { type: 'deep_report_life_report', data: { report: { htmlLink: 'h', shareKey: 'k' } } },
  ]
  let set: Partial<DeepReportFrameSet> = {}
  let live = {}
  for (const frame of frames) {
    // Both results are fed into the next call, since the reader builds on what it is given. A null
    // result keeps the previous state.
    const state = transDeepReportData(frame, frame.type ?? '', live, set)
    set = state.tempAnsTypeItems ?? set
    live = state.tempContent ?? live
  }
  // One of four tasks done makes 25 percent.
  expect(live).toMatchObject({ botConfirmInfo: '好的', curAnsMainContent: '正文', reportPercent: 25 })
  // The duration is a string of milliseconds here: 125000 is 125 seconds, or 2 minutes and 5
  // seconds.
  const done = { type: 'done', data: { consume: '125000' } }
  expect(handleJsonAnswer(JSON.stringify([...Object.values(set), done]))).toMatchObject({
    drAnswerConfirm: '好的',
    drAnswerThink: { botThinkInfo: '想', botOutlineInfo: { title: '书', headingId: 'heading-0-书' } },
    drLearnWebPages: [7],
    itemAnswerMsg: '正文',
    itemReasonMsg: '因',
    drReportLink: { lifeLink: 'h', shareKey: 'k' },
    consumeTime: { min: 2, sec: 5 },
  })
})

test('an unreadable frame is told, and an ordinary answer is no report', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(transDeepReportData({}, 'deep_report_content')).toEqual({ tempContent: null, tempAnsTypeItems: null })
  expect(warn).toHaveBeenCalledOnce()
  warn.mockRestore()
  expect(handleJsonAnswer('只是文字').drAnswerThink).toBeNull()
})

// The title goes into the text as well as into current_title, hence '一二'. The end frame carries
// JSON, so 'no' can't be parsed and gives null.
test('the thinking of an answer is gathered from its frames', () => {
  const frames = ['<math_thinking_title>一', '<math_thinking_content>二', '<math_thinking_end>{"thinking_cost":12}']
  const info = frames.reduce((known, frame) => transformMathThinkData(frame, known) ?? known, {
    text: '',
    thinking_cost: 0,
  })
  expect(applyO1Reasoning({ sid: 1 }, info, 'o1')).toEqual({ sid: 1, reasoning: '一二', reasoningElapsedSecs: 12 })
  expect(transformMathThinkData('<thinking_end>no')).toBeNull()
})

// The closing fence is removed but the line break after the kind is kept. The second call gets the
// first result, so both kinds end up in one object.
test('the memories of an answer are kept together', () => {
  const used = applyMemoryFence('```memorySource\n[1]```', {})
  expect(applyMemoryFence('```memoryExtraction[2]```', used ?? {})).toEqual({
    memorySource: '\n[1]',
    memoryExtraction: '[2]',
  })
  expect(applyMemoryFence('text', {})).toBeNull()
})

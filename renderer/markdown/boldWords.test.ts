/*
 * Builds sentences from every combination of a beginning, a bold word and a continuation, and
 * reads them through the same block reader that draws answers. Finished sentences must match
 * exactly; unfinished ones must only hide their asterisks.
 */
import { expect, test } from 'vitest'
import { GrowingText } from './drawing/GrowingText'
import { blockHtml } from './text/markdown'
import { environment } from './text/rules'

/**
 * The leading separator yields an empty first entry, so sentences that start with the bold word
 * are covered too.
 */
const BEGINNINGS = '·价格（含税）·方法1·共2024年·请使用·他说“·（1）·①·面积=长，·支持Vue·the "·- '.split('·')
const WORDS = '“三好”·（推荐）·3.5%·Vue 3·「设置」·重点·注意：·¥199·-5°C·A·(可选)·1. 准备·...的时候·!='.split('·')
const CONTINUATIONS = '·内容·（组合式API）使用·，请看·的人· and more·”。·: 好·“定义”'.split('·')
const LATER_WORDS = ['“ref”', '（必填）', '3']

/** There a text may calculate: "2**10" */
const BETWEEN_SIGNS = /[!-~¥]\*\*[!-~¥]/

/** What a person reads, with bold words in brackets. */
function read(text: string, complete: boolean): string {
  const growing = new GrowingText({})
  growing.set(text, complete)
  growing.read()
  const html = growing.blocks.map(({ tokens }) => blockHtml(tokens, environment({}))).join('')
  return html
    .replaceAll('<strong>', '[')
    .replaceAll('</strong>', ']')
    .replace(/<[^>]*>|\n/g, '')
    .replaceAll('&quot;', '"')
}

test('bold words of ordinary sentences are bold, and their marks are never seen', () => {
  const sentences = BEGINNINGS.flatMap((beginning) =>
    WORDS.flatMap((word) =>
      CONTINUATIONS.flatMap((continuation) => {
        const sentence = `${beginning}**${word}**${continuation}`
        // Without a continuation a second bold word would follow directly, and its marks would
        // merge into four asterisks.
        return [sentence, ...(continuation ? LATER_WORDS.map((later) => `${sentence}**${later}**结束`) : [])]
      }),
    ),
  ).filter((sentence) => !BETWEEN_SIGNS.test(sentence))

  const wrong = sentences.filter((sentence) => {
    const shown = sentence
      .replace(/^- /, '')
      .replace(/\*\*(.*?)\*\*/g, '[$1]')
      .trim()
    return read(sentence, true) !== shown
  })
  expect(wrong).toEqual([])

  // Takes each beginning from length 0 up to one character short of the whole; the set drops those
  // that sentences share.
  const growing = new Set(sentences.flatMap((sentence) => Array.from(sentence, (_, end) => sentence.slice(0, end))))
  expect([...growing].filter((begun) => read(begun, false).includes('*'))).toEqual([])
})

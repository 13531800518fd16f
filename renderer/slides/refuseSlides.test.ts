/*
 * Runs the refusal rule for slide questions over a table, in which each row holds a name, the
 * fields laid over a question with empty text, and the expected refusal, undefined where the
 * question may go out.
 */
import { expect, test } from 'vitest'
import { emptyChat } from '../conversation/ChatSession'
import type { Question } from '../conversation/asking/question'
import { refuseSlides } from './refuseSlides'

const slides = { capability: 'ppt_generation' }
/**
 * The first case has a template as well, so that the file alone accounts for its refusal.
 */
const files = [{ fileName: 'a.pptx' }]
test.each<[string, Partial<Question>, string | undefined]>([
  ['slides as a reference', { ...slides, files, slideTemplate: 3 }, '暂不支持添加PPT文件作为参考，请删除后重试'],
  ['slides as a reference for another capability', { capability: 'image_generation', files }, undefined],
  ['no template', { ...slides, slideTemplate: 0 }, '请选择ppt模板后再点发送'],
  ['a template', { ...slides, slideTemplate: 3 }, undefined],
  ['the slide agent', { ...slides, agent: { id: 1, channel: 'palloraBot', version: 1 } }, undefined],
])('%s', (_what, question, refusal) => expect(refuseSlides({ text: '', ...question }, emptyChat)).toBe(refusal))

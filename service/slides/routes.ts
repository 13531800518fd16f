/*
 * Serves everything about slides: outlines, drafts, finished decks and the pages that show them.
 * An outline is written from a report or a topic, a draft of it is kept in its conversation, and
 * `slides.create` turns an outline into a deck whose id the `slides/ppt` page then draws. Drafts
 * and decks are separate: saving a draft makes no deck.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { type PptGenerationParams, slides } from '../../shared/service/slides'
import { speedOf } from '../answers/speed'
import { conversationNamed } from '../conversations/routes'
import { newId } from '../conversations/store'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { publishedAt } from '../reports/published'
import { page } from '../sites/layout'
import { drawDeck, keepDeck } from './decks'
import { outlineAbout, outlineOfReport } from './outline'
import { drawTemplate, templateIds } from './templates'
import { asText } from './values'

const WRITING_MS = 6_000
const NO_COMMAND = 110004

async function writeOutline(call: Call) {
  call.requireAccount()
  // Only the first key counts. Brackets around the whole of it are removed, so "[社区图书角]" becomes
  // "社区图书角"; the `s` flag lets the text between them contain line breaks.
  const [topic = ''] = call.all('keys').map((key) => asText(key).replace(/^\[(.*)\]$/s, '$1'))
  // Refused before the wait, so a topic that can't be used is reported at once.
  if (!topic || topic.includes('没有指令')) throw new Refusal('没有看懂要做什么，请换个说法', NO_COMMAND)
  // Imitates the time that writing takes; a speed of 20 would leave 300 of the 6,000 ms.
  await wait(WRITING_MS / speedOf(''))
  // The first address that leads to a published report decides; the others are ignored. Without
  // one, the outline is made from the topic alone.
  const report = call
    .all('fileUrls')
    .map((address) => publishedAt(asText(address)))
    .find(Boolean)
  const { title, chapters } = report ? outlineOfReport(report) : outlineAbout(topic)
  return {
    id: newId(),
    title,
    subTitle: '要点与建议',
    chapters,
    generateParam: { source: 'outline', advanceConfig: { target: '上级领导', tone: '专业' } },
  }
}

export const slideRoutes: Route[] = [
  answers(slides.templates, ({ origin }) =>
    templateIds.map((id) => ({ id, thumbnail: `${origin}/slides/template-${id}.svg` })),
  ),
  answers(slides.languages, () => [
    { key: 'cn', name: '中文' },
    { key: 'en', name: 'English' },
  ]),
  answers(slides.createOutline, writeOutline),
  answers(slides.saveDraft, (call) => {
    // Both ids are taken out so that the draft holds only the remaining fields; the conversation
    // is looked up by `chatId` separately.
    const { chatId: _chatId, templateId: _templateId, ...draft } = call.record()
    const conversation = conversationNamed(call, 'chatId')
    conversation.slides = draft as unknown as PptGenerationParams
    return conversation.id
  }),
  answers(slides.readDraft, (call) => {
    const draft = conversationNamed(call, 'chatId').slides
    if (!draft) throw new Refusal('没有暂存的大纲')
    return draft
  }),
  answers(slides.create, (call) => {
    call.requireAccount()
    // The outline is passed on unchecked in shape, because `drawDeck` copes with missing or odd
    // fields.
    return keepDeck({ template: call.text('templateId'), outline: call.record().outline })
  }),
  answers(slides.rate, (call) => void call.requireAccount()),
  {
    method: 'GET',
    path: 'slides/ppt',
    answer: (call) => {
      const deck = drawDeck(call.text('id'))
      if (deck) return send(call, 'text/html', deck)
      send(call, 'text/html', page('没有找到这份幻灯片', '<p>它随本地服务一起结束了。</p>'), 404)
    },
  },
  {
    method: 'GET',
    path: 'slides/:name',
    answer: (call) => {
      // A name of another form leaves `id` undefined and gets the list of covers instead. Digits
      // that belong to no template still draw a picture, in the fallback colours of `coloursOf`.
      const [, id] = /^template-(\d+)\.svg$/.exec(call.text('name')) ?? []
      if (id) return send(call, 'image/svg+xml', drawTemplate(id))
      // These addresses are relative, so they resolve beside the current page under `slides/` and
      // come back to this same route.
      const covers = templateIds.map((template) => `<img src="template-${template}.svg" alt="模板" width="220">`)
      const advice = '在桌面端的对话里选“PPT助手”，说出主题，再从这些模板里挑一个。生成的幻灯片会在新页面打开。'
      send(call, 'text/html', page('幻灯片模板', `<p>${advice}</p><p>${covers.join(' ')}</p>`))
    },
  },
]

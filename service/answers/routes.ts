/*
 * Binds the addresses around a finished answer to their handlers: follow-up questions, language
 * detection, ratings, translation, math problems, film scenes, sound and sources, with the prompt
 * routes at the end. Handlers that concern one answer find its turn through findTurn, which
 * refuses unknown ids. Ratings are written into that turn, while translation and the reasons for a
 * dislike read its stored steps through storedFields.
 */
import { answers as endpoints } from '../../shared/service/answers'
import type { BodyOf } from '../../shared/service/endpoint'
import { listOf } from '../conversations/routes'
import { turnsOf } from '../conversations/store'
import { coverOf } from '../films/cast'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { sendBytes } from '../http/sendFile'
import { withoutToolbar } from '../plugins/answers'
import { storedFields } from './blocks'
import { languageOf } from './language'
import { findMathProblems } from './mathProblems'
import { soundOf } from './OlderFrames'
import { promptRoutes } from './prompts'
import { findSource } from './sources'
import { translate } from './translate'

const REASONS = ['没有理解问题', '内容有错误', '内容不完整', '格式不好读', '内容有害或不当']
const SOURCE_REASONS = ['来源不可靠', '引用对不上原文', '内容过时', '没有回答问题']
const MEDIA_REASONS = ['和描述不符', '画面或声音不清楚', '风格不合适', '有不当内容']

/** The reasons of one kind of answer differ from those of the others, so that a mix-up shows. */
function reasonsFor({ traceSource, v2TraceSourceId, type }: Record<string, unknown>) {
  // A type goes before a source mark, so an answer with both gets the media reasons.
  const [first, reasons] = type
    ? [300, MEDIA_REASONS]
    : traceSource || v2TraceSourceId
      ? [200, SOURCE_REASONS]
      : [1, REASONS]
  // Ids count up from the first one of their kind: 1 to 5, 200 to 203 or 300 to 303. The ranges
  // must not overlap, or an id would no longer tell its kind.
  return reasons.map((questionOptionCn, index) => ({ id: first + index, questionOptionCn }))
}

export const answerRoutes = [
  answers(endpoints.followUpQuestions, () => followUps()),
  answers(endpoints.questionsAfterOlderAnswer, () => followUps()),
  answers(endpoints.detectLanguage, (call) => ({ language: languageOf(call.text('text')) })),
  // it has names of its own for languages
  answers(endpoints.detectForTranslation, (call) => (languageOf(call.text('text')) === 'zh' ? 'cn' : 'en')),
  answers(endpoints.inspect, (call) => !call.text('text').includes('违禁')),
  answers(endpoints.like, (call) => rate(call, 'sid', true)),
  answers(endpoints.dislike, (call) => rate(call, 'sid', false)),
  answers(endpoints.dislikeReasons, (call) => reasonsFor(storedFields(findTurn(call, 'sid').steps, call.origin))),
  answers(endpoints.rateNewLine, (call) => rate(call, 'messageId', !call.text('status').includes('DISLIKE'))),
  answers(endpoints.addictionNotice, () => false),
  answers(endpoints.greetings, () => ({
    data: [
      { beginTime: '00:00', endTime: '06:00', periodValues: ['夜深了，别忘了休息'] },
      { beginTime: '06:00', endTime: '12:00', periodValues: ['早上好，今天想从哪里开始？'] },
      { beginTime: '12:00', endTime: '18:00', periodValues: ['下午好，有什么可以帮你？'] },
      { beginTime: '18:00', endTime: '23:59', periodValues: ['晚上好，今天过得怎么样？'] },
    ],
  })),
  answers(endpoints.translate, (call) => {
    const turn = findTurn(call, 'reqId')
    // The text to translate comes from the stored steps; the call names only the turn and the
    // language.
    const { message } = storedFields(turn.steps, call.origin)
    return { result: translate(withoutToolbar(message), call.text('to')) }
  }),
  answers(endpoints.mathProblems, async (call) => ({ blockList: await findMathProblems(call.text('imageLink')) })),
  answers(endpoints.runPython, () => ({ code: 1, msg: '本地服务不运行代码' })),
  answers(endpoints.reportFailedRun, () => {}),
  answers(endpoints.filmScene, () => '在窗边的书桌前'),
  answers(endpoints.filmCover, (call) => {
    // The parameter and both of its parts may be missing, and a missing description is passed on
    // as an empty one.
    const { ava, bgi } = (call.record().parameter ?? {}) as Partial<BodyOf<typeof endpoints.filmCover>['parameter']>
    return coverOf(call.origin, ava?.desc ?? '', bgi?.desc ?? '')
  }),
  {
    method: 'GET',
    path: 'spoken',
    // This route is written out without answers() because it sends the bytes of the sound itself.
    answer: (call: Call) => sendBytes(call, 'audio/wav', soundOf(call.text('text'))),
  },
  answers(endpoints.source, findSource),
  ...promptRoutes,
]

/**
 * The type of a question is its place in the list, from 0 to 2.
 */
const followUps = () =>
  ['能再具体一些吗？', '有没有需要注意的地方？', '帮我整理成表格对比'].map((question, type) => ({ question, type }))

/**
 * Looks through the turns of all conversations that listOf gives for the call, so the id of the
 * turn is enough and no conversation has to be named. The field is a parameter because the
 * endpoints call this id sid, reqId or messageId.
 */
function findTurn(call: Call, field: string) {
  const turn = listOf(call)
    .flatMap(turnsOf)
    .find(({ reqId }) => reqId === call.text(field))
  // Refusing here spares the callers a check of their own for a missing turn.
  if (!turn) throw new Refusal('没有找到这条回答')
  return turn
}

function rate(call: Call, field: string, liked: boolean) {
  // The feedback is set on the turn that was found, so a later rating replaces the earlier one.
  findTurn(call, field).feedback = liked ? 'like' : 'dislike'
}

/** What plugins answer: a few words that use what their dialogs sent. */
import { olderAnswerPaths } from '../../shared/service/answerStreams'
import type { AnswerStep } from '../answers/steps'
import { translate } from '../answers/translate'
import type { Conversation } from '../conversations/store'
import type { Call } from '../http/Call'
import { FLOWCHART, isAllowed, NEEDS_CONSENT, TRANSLATION } from './market'

const text = (words: string): AnswerStep => ({ kind: 'text', text: words })
const replacement = (words: string): AnswerStep => ({ kind: 'replacement', text: words })

/** How far the document service has read. Each state takes the place of the one before. */
const READING = ['uploaded', 'texted', 'spliting', 'splited', 'vectoring', 'vectored'].map((state) =>
  replacement(`\`\`\`plugin_chat_file\n${state}\n\`\`\`\n\n`),
)

/**
 * The keys are request paths. pluginAnswer looks the writer up by the path of the call and gets
 * nothing for a path that isn't listed.
 */
const writers: Record<string, (call: Call) => AnswerStep[]> = {
  [olderAnswerPaths.chatFile](call) {
    // A file name means that a document has just been handed over: the reading states come first,
    // then the summary. Without one, the call is a question about the document.
    const name = call.text('fileName')
    if (!name) return [text(`文档里是这样写的：关于“${call.text('text')}”，第二节给出了三条建议。`)]
    return [...READING, text(`**${name}** 讲了三件事：为什么要做、怎样做、做完以后怎样检查。`)]
  },
  [olderAnswerPaths.mail](call) {
    // The expected text comes before the plain one as the topic. A letter to reply to is optional
    // and is quoted up to 40 characters.
    const [topic, reference] = [call.text('textExpected') || call.text('text'), call.text('textReference')]
    const reply = reference ? `\n\n来信已经读过：“${reference.slice(0, 40)}”。` : ''
    return [
      text(
        `**主题：${topic.slice(0, 20)}**\n\n您好！${reply}\n\n${topic}\n\n如有不便，敬请谅解。期待您的回复。\n\n此致\n敬礼`,
      ),
    ]
  },
  [olderAnswerPaths.interview](call) {
    // Without a file the call is a single interview question to be answered; with one, the reply
    // lists questions to pick from.
    if (!call.text('fileUrl')) return [text(`可以这样回答：先说结论，再举一个例子。您问的是“${call.text('text')}”。`)]
    const kind = call.text('roleType') === '2' ? '校招' : '社招'
    const questions = ['请用一分钟介绍自己。', '最近一个项目里，最难的是什么？', '为什么想换到这里？']
    return [
      text(`读完了 **${call.text('fileName')}**（${kind}）。点一个问题，看看怎样回答：\n\n`),
      text(
        `<div class="interview_plugin_expand_question">${questions.map((one) => `<p><u role="button" tabindex="0">${one}</u></p>`).join('')}</div>`,
      ),
    ]
  },
  [olderAnswerPaths.article](call) {
    // Title and content stand in for each other: without a title the heading is the first 20
    // characters of the text, and without a text the title is the body.
    const [title, about] = [call.text('title'), call.text('content') || call.text('text')]
    // Empty choices are dropped before joining. With neither category nor style the whole note
    // goes, the word count included.
    const kind = [call.text('category'), call.text('style')].filter(Boolean).join('、')
    const note = kind ? `\n\n（${kind}，约 ${call.text('expectWordNum')} 字）` : ''
    return [text(`# ${title || about.slice(0, 20)}\n\n${about || title}\n\n好内容从一个具体的早晨开始写起。${note}`)]
  },
  [olderAnswerPaths.translateText]: (call) => [text(translate(call.text('text'), call.text('to')))],
  [olderAnswerPaths.translatePicture]: (call) => [text(`图片里的文字已译成 ${call.text('to')}：\n\n出口在左边。`)],
}

/** It belongs to the turn that it stands under, whose id isn't known before. */
const toolbar = (conversation: Conversation): AnswerStep =>
  text(
    `\n\n\`\`\`metadata\n${JSON.stringify({ enableTransBar: true, chatId: conversation.id, reqId: TURN_ID })}\n\`\`\`\n`,
  )
/**
 * Stands in the toolbar until withTurnId puts the real id there. It is declared below toolbar but
 * read only when that runs, after the module has loaded.
 */
const TURN_ID = '{turn}'

/**
 * Must match what toolbar writes, at the very end of the answer. The dot stops at line breaks,
 * which works because the JSON is on one line.
 */
export const withoutToolbar = (answer: string): string => answer.replace(/\n\n```metadata\n.*\n```\n$/, '')

/**
 * Only text steps can hold the placeholder; the others pass unchanged. A changed step is a new
 * object, and only the first placeholder in a step is filled.
 */
export const withTurnId = (steps: AnswerStep[], id: string): AnswerStep[] =>
  steps.map((step) => (step.kind === 'text' ? { ...step, text: step.text.replace(TURN_ID, id) } : step))

export const isTranslating = ({ plugins = [] }: Conversation): boolean => plugins.includes(TRANSLATION)

/**
 * Nothing when no plugin is asked.
 * @param former the whole answer that this one replaces: a translation that is asked again comes without its languages
 */
export function pluginAnswer(
  call: Call,
  conversation: Conversation,
  question: string,
  former = '',
): AnswerStep[] | undefined {
  // A path for asking again is first turned into the path of the original request, so both share
  // one writer.
  const steps = writers[AGAIN[call.path] ?? call.path]?.(call)
  // The flow chart comes first: when it is enabled, what a writer made is dropped, even if
  // translation is enabled too.
  if (conversation.plugins?.includes(FLOWCHART)) return drawChart(call, question)
  if (isTranslating(conversation))
    return [
      ...(steps ?? [text(withoutToolbar(former) || `关于“${question}”：晨光从窗边进来，一天就开始了。`)]),
      toolbar(conversation),
    ]
  return steps
}

/**
 * Maps each path that repeats an answer to the path that gave it first.
 */
const AGAIN: Record<string, string> = {
  [olderAnswerPaths.chatFileAgain]: olderAnswerPaths.chatFile,
  [olderAnswerPaths.mailAgain]: olderAnswerPaths.mail,
  [olderAnswerPaths.interviewAgain]: olderAnswerPaths.interview,
  [olderAnswerPaths.articleAgain]: olderAnswerPaths.article,
}

/**
 * Without consent the reply is three frames: the error with the plugin's infoId, a refusal as
 * JSON, and the end mark. They are of kind frame, so withTurnId leaves them alone.
 */
function drawChart(call: Call, question: string): AnswerStep[] {
  if (isAllowed(call.requireAccount(), NEEDS_CONSENT))
    return [text(`\`\`\`\n开始 → ${question} → 检查 → 结束\n\`\`\`\n\n检查没有通过时，回到第二步。`)]
  const refusal = JSON.stringify({ key: 500, descr: '流程图需要您的授权' })
  return [`[needAuthError]${NEEDS_CONSENT}`, refusal, '<end>'].map((frame) => ({ kind: 'frame', text: frame }))
}

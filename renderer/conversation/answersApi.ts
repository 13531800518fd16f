import { answers, type AnswerFeedback, type NewLineFeedback } from '../../shared/service/answers'
import type { BodyOf, Id } from '../../shared/service/endpoint'
import { call } from '../shell/api/call'

/** Gives up the latest `getRecommendQ`: `source?.abort(reason)`. */
export let source: AbortController | undefined

/** Questions that may follow. @param body the question as `query`, its answer as `content` */
export function getRecommendQ(body: BodyOf<typeof answers.followUpQuestions>) {
  source = new AbortController()
  return call(answers.followUpQuestions, { body, signal: source.signal })
}

/** The language of a text. */
export const detectText = (text: string) => call(answers.detectLanguage, { body: { text } })

/** Whether the text may be sent. */
export const inspectText = (text: string) => call(answers.inspect, { body: { text } })

/** A like. */
export const sendFeedbackInfo = (body: AnswerFeedback) => call(answers.like, { body })

/** A dislike; its reasons come from `getFeedbackCaiText`. */
export const sendFeedbackInfo2 = (body: AnswerFeedback) => call(answers.dislike, { body })

export const getFeedbackCaiText = (sid: string) => call(answers.dislikeReasons, { query: { sid } })

export const submitNewLineConversationFeedback = (body: NewLineFeedback) => call(answers.rateNewLine, { body })

export const getSourceInfoApi = (body: BodyOf<typeof answers.source>) => call(answers.source, { body })

export const runPython = (body: BodyOf<typeof answers.runPython>) => call(answers.runPython, { body })

/** Whether the notice about long use is due. */
export const getAddiction = () => call(answers.addictionNotice)

/** The language of a text to translate, judged by its beginning. */
export const transPluginDetect = (text: string) =>
  call(answers.detectForTranslation, { query: { text: text.slice(0, 50) } })

export const transPluginResp = (body: { chatId: Id; reqId: Id; from: string; to: string }) =>
  call(answers.translate, { body })

/** The problems on a picture. */
export const getMathProblemOcrInfo = (imageLink: string) => call(answers.mathProblems, { body: { imageLink } })

export const getWelcomeGreetWithoutLogin = () => call(answers.greetings)

export const getVmsScene = (content: string) => call(answers.filmScene, { body: { content } })

export const getVmsThumbnail = (body: BodyOf<typeof answers.filmCover>) => call(answers.filmCover, { body })

import { answers } from '../../../shared/service/answers'
import { home } from '../../../shared/service/home'
import { call } from '../../shell/api/call'

/** What stands on the welcome, by the key of its place. */
export const getHomeConfig = (key: string) => call(home.configuration, { query: { key } })

/** Questions that are worth research. */
export const getDeepReport = () => call(answers.deepReportExamples)

export const getImageExp = () => call(answers.pictureExamples)

import { answers } from '../../shared/service/answers'
import { call } from '../shell/api/call'

/** Tells the developer of a plugin that its run failed. */
export const errorFeedback = (logId: string) => call(answers.reportFailedRun, { body: { logId } })

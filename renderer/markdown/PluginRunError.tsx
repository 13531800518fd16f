import { errorFeedback } from './errorFeedback'
import { popups } from '../shell/popups'

/** The service's notice of a failed run is short; a long text is only searched once it has come to its end. */
export const isFailedRun = (text: string, complete: boolean): boolean =>
  (complete || text.length < 2000) && text.includes('"key":42009')

/** Stands for an answer whose plugin failed; a click tells the plugin's developer. */
export function PluginRunError({ logId = '' }: { logId?: string }) {
  const handleReport = (): void => {
    errorFeedback(logId).then(
      () => void popups.message.success('已向开发者反馈'),
      (error: unknown) => console.warn('A failed plugin run was not reported', error),
    )
  }
  return (
    <p className="plugin-run-error">
      运行出错啦，
      <button type="button" onClick={handleReport}>
        点击这里
      </button>
      向开发者反馈问题
    </p>
  )
}

/*
 * Tells that an embedded web page has stopped responding and offers to reopen it.
 */
import { StateNotice } from '../../shell/ui/page/StateNotice'

export const EndedFrameNotice = ({ onRestart }: { onRestart: () => void }) => (
  <StateNotice
    kind="failed"
    title="这个网页停止了响应，已经结束"
    advice="它的程序一直在运行，没有尽头。"
    action={{ label: '重新打开', onClick: onRestart }}
  />
)

/*
 * Announces a finished report and opens its outline. Nothing happens unless notices are allowed
 * and the report has a time. Once past the check for browser support, the sid is noted and the
 * outline opened whether or not the permission was given.
 */
import { getDefaultStore } from 'jotai'
import { isAllowNotice, noticedReportAtom, readReport } from '../../../answers'
import { type ChatAnswerRecord, firstText } from '../../../conversation'
import { tell } from '../../../shell/host'
import { popups } from '../../../shell/popups'

/** Milliseconds. */
const DURATION = 5000

/** A report takes minutes: who wants it gets a notice of the system when it is finished. */
export async function tellReport(answer: ChatAnswerRecord): Promise<void> {
  const { get, set } = getDefaultStore()
  if (!get(isAllowNotice) || !readReport(answer).time) return
  // Without the interface the function ends here, with no sid noted and no outline opened.
  if (!('Notification' in window)) return void popups.message.warning('当前浏览器不支持桌面通知')
  const isDenied = Notification.permission === 'denied'
  // A browser doesn't ask again after a refusal, so the user is pointed to its settings.
  if (isDenied) void popups.message.warning('请打开浏览器通知权限！')
  else if ((await Notification.requestPermission()) === 'granted') showNotice()
  set(noticedReportAtom, firstText(answer.sid))
  const { showFramework } = await import('./ReportTools')
  showFramework(answer)
}

function showNotice(): void {
  const notice = new Notification('BranticOndrel-深度研究智能体', { body: '深度研究已完成，点击查看' })
  notice.onclick = () => tell('tab:bring-forward')
  setTimeout(() => notice.close(), DURATION)
}

import { dialog } from 'electron'
import { isBlank } from '../network/askers'
import { takePress } from '../network/presses'
import { onUnansweredForm } from '../network/sentForms'
import { addressOf } from '../pages'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab } from './BrowserTab'

/** A page whose form gets no answer stays as it is, with all that was typed there. */
export function keepUnansweredForms(manager: BrowserManager, tab: BrowserTab): void {
  const { page } = tab
  let isTold = false
  onUnansweredForm(page, (address) => {
    page.stop()
    // a page can send forms by itself without end
    if (!takePress(page) && isTold) return
    isTold = true
    // a new window without a page closes again
    const opener = isBlank(addressOf(page)) && tab.parentId !== undefined && manager.getTabById(tab.parentId)
    const place = opener || tab
    const tell = (): void => void tellOfForm(manager, address)
    // who types elsewhere meanwhile isn't held up
    if (place.id === manager.getActiveTabId()) tell()
    else place.tellWhenSeen = tell
  })
}

/** Nobody knows whether the site has got it before the connection dropped. */
async function tellOfForm({ mainWindow }: BrowserManager, address: string): Promise<void> {
  await dialog.showMessageBox(mainWindow, {
    type: 'warning',
    message: '刚才提交的内容可能没有送达',
    detail: `没有收到 ${new URL(address).host} 的回应，对方也可能已经收到。\n再次提交前请先确认。`,
    buttons: ['知道了'],
  })
}

/** What the user is told when a question can't go. */
import { popups } from '../../shell/popups'
import type { Refusal } from './sendGuard'
import { uploadTexts } from '../../uploads'
import { composerTexts } from './texts'

/**
 * The Record type demands an entry for each Refusal, so a new one doesn't compile until it has a
 * text. The first item is the name of the message method that tellRefusal calls.
 */
const refusals: Record<Refusal, ['info' | 'warning', string]> = {
  matchingWriting: ['warning', '智能匹配写作配置中'],
  uploading: ['info', uploadTexts.chatFileUploading],
  empty: ['info', composerTexts.enterContent],
  missingValues: ['info', composerTexts.selectContent],
  failedUpload: ['info', uploadTexts.chatFileFail],
}

export function tellRefusal(refusal: Refusal): void {
  const [type, text] = refusals[refusal]
  void popups.message[type](text)
}

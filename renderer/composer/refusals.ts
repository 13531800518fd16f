/** What the user is told when a question can't go. */
import { popups } from '../shell/popups'
import { localeConfig } from '../shell/texts'
import { persistedLocale } from '../shell/texts/locale'
import type { Refusal } from './sendGuard'

/**
 * Chosen once, when the module loads.
 */
const texts = localeConfig[persistedLocale]

/**
 * The Record type demands an entry for each Refusal, so a new reason without a text doesn't
 * compile. The first item of a pair names the method of popups.message that shows the second.
 */
const refusals: Record<Refusal, ['info' | 'warning', string]> = {
  slidesAsReference: ['warning', '暂不支持添加PPT文件作为参考，请删除后重试'],
  matchingWriting: ['warning', '智能匹配写作配置中'],
  uploading: ['info', texts.chatFileUploading],
  empty: ['info', texts.enterContent],
  missingValues: ['info', texts.selectContent],
  failedUpload: ['info', texts.chatFileFail],
  noSlideTemplate: ['info', '请选择ppt模板后再点发送'],
}

export function tellRefusal(refusal: Refusal): void {
  const [type, text] = refusals[refusal]
  void popups.message[type](text)
}

/*
 * Turns chosen turns into a link on the clipboard. The turns are reduced to entries, validated and
 * sent to the service, whose key becomes the address; a failure in any of these steps ends in the
 * same message, with the cause in the console.
 */
import { type NewLineTurn, parseFields, firstText } from '../../../conversation'
import { generateConversationShareUrl } from '../../../conversationList'
import { configuration } from '../../../shell/configuration'
import { popups } from '../../../shell/popups'
import { copyFormats } from '../../../markdown'
import { validateShareSelection } from './shareSelection'
import { buildShareEntries } from './shareEntries'

/**
 * The key is encoded, so that a character such as & in it can't end the parameter.
 */
export const buildShareUrl = (origin: string, key: string): string =>
  `${origin}/share/conversations?key=${encodeURIComponent(key)}`

/** Puts a link to the turns on the clipboard. */
export async function shareSelectedTurns(turns: readonly NewLineTurn[]): Promise<void> {
  try {
    const answer: unknown = await generateConversationShareUrl(validateShareSelection(buildShareEntries(turns)))
    const { urlKey, code, key } = parseFields(answer) ?? {}
    // The key may come as a bare string or in one of three fields, of which `firstText` picks.
    const shareKey = typeof answer === 'string' ? answer : firstText(urlKey, code, key)
    if (!shareKey) throw new Error('The service gave no key')
    if (!copyFormats({ 'text/plain': buildShareUrl(configuration.serviceOrigin, shareKey) }))
      throw new Error('The clipboard refused the link')
    void popups.message.success('分享链接已复制')
  } catch (error) {
    console.warn('The turns were not shared', error)
    void popups.message.error('生成分享链接失败，请重试')
  }
}

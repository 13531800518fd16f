/*
 * Shows the character's picture, creator and description in the bar, with a button that copies an
 * invitation. The button asks the service for a share key, builds a link from it and puts the link
 * with a short text on the clipboard. It is left out for characters that are kept private.
 */
import { getAiFriendShareKey } from '../../../agents'
import { useAiCharacterStore } from '../../../conversationList'
import { copyWhole } from '../../../markdown'
import { configuration } from '../../../shell/configuration'
import { popups } from '../../../shell/popups'
import { Avatar } from '../../../shell/ui/things/Avatar'
import { Icon } from '../../../shell/ui/marks/Icon'
import css from './companions.module.css'

/** The user doesn't want the character on the market. */
const PRIVATE = 3

/** Who the conversation is with, and a link for friends. */
export function AiCharacterCard() {
  const { personalityId, personalityDetail: character } = useAiCharacterStore()
  // The id and the details sit in the store side by side and may differ for a while, so nothing is
  // drawn until they belong together. As strings, 12 and '12' are equal.
  if (String(character.personalityId) !== String(personalityId)) return null
  const { agent_name = '', creator, description, image_url, marketStatus } = character
  const handleShare = async (): Promise<void> => {
    try {
      const answer = await getAiFriendShareKey(personalityId)
      // An answer without a key takes the same way as a failed request: a warning in the console
      // and a message to the user.
      if (!answer?.key) throw new Error('The service gave no key')
      // Encoding keeps characters such as & or + in the key from changing the query.
      const address = `${configuration.serviceOrigin}/desk?shareKey=${encodeURIComponent(answer.key)}`
      copyWhole(`我发现了${agent_name}，快试试和ta对话吧！${address}`, '分享链接复制成功')
    } catch (error) {
      console.warn('The character was not shared', error)
      void popups.message.info('分享链接获取失败，请稍后重试')
    }
  }
  return (
    <>
      <span className={css.who} title={description}>
        {/* the title bar has the name */}
        <Avatar src={image_url} name={agent_name} kind="person" size={24} />
        {creator && <span>@{creator}</span>}
        <span className={css.about}>{description}</span>
      </span>
      {marketStatus !== PRIVATE && (
        <button type="button" className={css.back} onClick={() => void handleShare()}>
          <Icon name="share" size={16} />
          分享角色
        </button>
      )}
    </>
  )
}

/*
 * A menu entry that lets the user choose pictures for the open draft. The agent's channel decides
 * whether it appears and which list the pictures join: for "contract" the draft's files, otherwise
 * its pictures. onAdded is called only if the user is still in the same conversation.
 */
import { openDraft, pictureLimit } from '../../../conversation'
import { stayHere, useBotStore } from '../../../conversationList'
import { MenuEntry } from '../../../shell/ui/composer/MenuEntry'
import { chooseFiles, UPLOAD_RULES } from '../../../uploads'

/** Agents that take documents alone. */
const withoutPictures = new Set(['research', 'dataAnalysis', 'docBot'])

export function ImageUploadButton({ onAdded }: { onAdded: () => void }) {
  const channel = useBotStore((store) => store.botDetailInfo?.channel) ?? ''

  const add = async (): Promise<void> => {
    // Taken before the dialog opens, so the choice goes to the draft it was made for, even if
    // another is opened meanwhile.
    const { files, pictures } = openDraft()
    const isStillHere = stayHere()
    if (channel === 'contract') {
      const { accept } = UPLOAD_RULES.ContractImg
      files.pick('ContractImg', await chooseFiles({ accept, multiple: true }))
      return isStillHere() ? onAdded() : undefined
    }
    // With a limit of 1 the dialog allows a single picture; with 4 it allows several.
    const chosen = await chooseFiles({ accept: '.jpg,.png,.jpeg', multiple: pictureLimit() > 1 })
    // The order matters: an empty choice never reaches pick, and the place is checked only after
    // pick has finished.
    if (chosen.length > 0 && (await pictures.pick(chosen)) && isStillHere()) onAdded()
  }
  return !withoutPictures.has(channel) && <MenuEntry icon="picture" label="添加图片" onClick={() => void add()} />
}

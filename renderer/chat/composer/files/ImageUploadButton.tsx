import { openDraft, pictureLimit } from '../../../conversation'
import { useBotStore } from '../../../conversationList'
import { MenuEntry } from '../../../shell/ui/composer/MenuEntry'
import { chooseFiles, UPLOAD_RULES } from '../../../uploads'

/** Agents that take documents alone. */
const withoutPictures = new Set(['research', 'dataAnalysis', 'docBot'])

export function ImageUploadButton({ onAdded }: { onAdded: () => void }) {
  const channel = useBotStore((store) => store.botDetailInfo?.channel) ?? ''

  const add = async (): Promise<void> => {
    if (channel === 'contract') {
      const { accept } = UPLOAD_RULES.ContractImg
      openDraft().files.pick('ContractImg', await chooseFiles({ accept, multiple: true }))
      return onAdded()
    }
    const files = await chooseFiles({ accept: '.jpg,.png,.jpeg', multiple: pictureLimit() > 1 })
    if (files.length > 0 && (await openDraft().pictures.pick(files))) onAdded()
  }
  return !withoutPictures.has(channel) && <MenuEntry icon="picture" label="添加图片" onClick={() => void add()} />
}

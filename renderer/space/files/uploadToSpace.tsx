import { Button } from 'antd'
import { getDefaultStore } from 'jotai'
import { hasOpened } from '../../shell/hasOpened'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { isMediaFile, personalUploadFilesAtom, spaceUploads } from '../../uploads'
import { usePersonalSpace } from '../personalSpace'

const SECONDS = 5

/** @param how whether the user picked the files here or another window sent them */
export function uploadToSpace(files: readonly File[], how: 'pick' | 'receive'): void {
  const listed = () => getDefaultStore().get(personalUploadFilesAtom)
  const before = listed().length
  spaceUploads[how]('PersonalSpace', files)
  const isSeen = usePersonalSpace.getState().isShowSpace || window.location.hash.startsWith('#/bookmarks')
  // sound and films show in the window of uploads
  if (!isSeen && !listed().slice(before).every(isMediaFile)) tellWhere()
}

function tellWhere(): void {
  const open = (): void => {
    close()
    void hasOpened(ask('open:personal-space'), '没能打开空间，请重试')
  }
  const close = popups.message.info(
    <>
      开始上传
      <Button type="link" size="small" onClick={open}>
        点击查看
      </Button>
    </>,
    SECONDS,
  )
}

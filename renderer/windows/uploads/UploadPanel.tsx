/*
 * Lists the uploads with their state, and offers the next step for those that succeeded.
 * `useUploads` delivers files and speed samples, joined by `fileUid`, and `uploadRules` turns them
 * into the text of a row. Actions go to the host through `hasOpened`, whose result decides whether
 * the panel may hide.
 */
import { Button } from 'antd'
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { hasOpened } from '../../shell/hasOpened'
import { ask, tell } from '../../shell/host'
import { fileIcon } from '../../shell/ui/things/fileIcon'
import { ListPanel } from '../../shell/ui/rows/ListPanel'
import { ProgressBar } from '../../shell/ui/marks/ProgressBar'
import { Row, RowList } from '../../shell/ui/rows/Row'
import { extensionOf } from '../../shell/utilities/fileKinds'
import css from './UploadPanel.module.css'
import { isBeingSent, stateText } from './uploadRules'
import { useUploads } from './useUploads'

const hide = (): void => tell('uploads:hide-panel')

/**
 * The panel hides after a success only; otherwise it stays, so that the user can try again.
 */
async function openSpace(): Promise<void> {
  if (await hasOpened(ask('open:personal-space'))) hide()
}

/** Comes when films and sound are uploaded, which takes a while. */
export function UploadPanel() {
  // A file without a sample passes an undefined speed, which `stateText` takes as 0 and leaves
  // out.
  const { files, samples } = useUploads()
  return (
    <ListPanel
      title="上传记录"
      more={files.length > 0 ? { label: '查看更多', onClick: () => void openSpace() } : undefined}
      onClose={hide}
    >
      {files.length > 0 ? (
        <RowList label="上传">
          {files.map((file) => (
            <UploadRow key={file.fileUid} file={file} speed={samples.get(file.fileUid)?.speed} />
          ))}
        </RowList>
      ) : (
        <p>暂无上传记录</p>
      )}
    </ListPanel>
  )
}

function UploadRow({ file, speed }: { file: UploadFileRecord; speed?: number }) {
  const { fileName, fileSize, uploadStatus, progress, businessType } = file
  // These two kinds get the film icon whatever their name ends in; for others the extension
  // decides.
  const isFilm = businessType === CHAT_TYPE.LongVideo || businessType === CHAT_TYPE.ExtraLink
  const isSent = isBeingSent(file)
  // While a file is sent, `stateText` names the full size itself, so the note leaves its own out:
  // '3.00MB，共10MB，上传中' against '10MB，解析完成'. `data-failed` is undefined rather than false, because
  // React would write false out as an attribute. Asking about a file leaves the panel open,
  // whatever the host answers.
  return (
    <Row
      icon={<img src={fileIcon(isFilm ? 'mp4' : extensionOf(fileName))} alt="" />}
      title={<span title={fileName}>{fileName}</span>}
      note={
        <span className={css.state} data-failed={uploadStatus === FILE_STATUS.FAIL || undefined}>
          <span>
            {!isSent && `${fileSize}，`}
            {stateText(file, speed)}
          </span>
          {isSent && <ProgressBar label={fileName} progress={progress} />}
        </span>
      }
      end={
        uploadStatus === FILE_STATUS.SUCCESS && (
          <Button size="small" onClick={() => void hasOpened(ask('uploads:ask', file))}>
            问问Ondrel
          </Button>
        )
      }
    />
  )
}

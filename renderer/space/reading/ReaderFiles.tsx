/*
 * Shows the picked documents and a button for more, but only while the composer's chosen operation
 * is the one for reading. The files live behind useSaveFile, not in this component.
 */
import { Button } from 'antd'
import { useAtomValue } from 'jotai'
import { buttonsInfo } from '../../conversation'
import { uploadTexts } from '../../uploads'
import { PickedFiles } from './PickedFiles'
import css from './reading.module.css'
import { useSaveFile } from './useSaveFile'

/** In the composer, while its question goes to the reader. */
export function ReaderFiles() {
  const { buttonsName } = useAtomValue(buttonsInfo)
  const { pick } = useSaveFile()
  // Must stay below the hooks, since React needs the same hooks at each render.
  if (buttonsName !== 'help_read') return null
  return (
    <div className={css.reader}>
      <PickedFiles compact />
      <Button size="small" onClick={() => void pick()}>
        {uploadTexts.uploadDocuments}
      </Button>
    </div>
  )
}

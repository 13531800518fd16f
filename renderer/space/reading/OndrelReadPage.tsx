/*
 * Lets the user pick documents, add a question and open both for reading, with earlier readings
 * listed below. The picked files aren't passed around: this page and PickedFiles get them from
 * useSaveFile, and readPickedFiles is given the question alone. The form appears once there is a
 * file, and the upload button then gives up its primary look to the one that reads.
 */
import { Button, Input } from 'antd'
import { useState } from 'react'
import { PageHeader } from '../../shell/ui/page/PageHeader'
import { uploadTexts } from '../../uploads'
import { readPickedFiles } from './openReader'
import { PickedFiles } from './PickedFiles'
import css from './reading.module.css'
import { ReadingHistory } from './ReadingHistory'
import { readingTexts as texts } from './texts'
import { useSaveFile } from './useSaveFile'

/** Documents are picked here and read in a tab of their own. */
export function OndrelReadPage() {
  const { files, pick } = useSaveFile()
  const [question, setQuestion] = useState('')
  const [isOpening, setOpening] = useState(false)
  // Serves as the key of ReadingHistory. Going from 0 to 1 makes React mount it afresh, so it
  // loads its records again and its search field is empty.
  const [opened, setOpened] = useState(0)

  const read = async (): Promise<void> => {
    setOpening(true)
    // The question is cleared only if the reader opened; otherwise it stays for another try.
    if (await readPickedFiles(question.trim())) {
      setQuestion('')
      setOpened(opened + 1)
    }
    setOpening(false)
  }
  return (
    <main className={css.page}>
      <div className={css.column}>
        <PageHeader title={texts.title} drawn>
          <Button type={files.length > 0 ? 'default' : 'primary'} onClick={() => void pick()}>
            {uploadTexts.uploadDocuments}
          </Button>
        </PageHeader>
        {files.length === 0 ? (
          <p className={css.advice}>{texts.advice}</p>
        ) : (
          <form
            className={css.form}
            onSubmit={(event) => {
              // Without this the browser would submit the form itself and load the page anew.
              event.preventDefault()
              void read()
            }}
          >
            <PickedFiles />
            <div className={css.ask}>
              <Input
                aria-label={texts.question}
                placeholder={texts.question}
                value={question}
                onChange={({ target }) => setQuestion(target.value)}
              />
              <Button type="primary" htmlType="submit" loading={isOpening}>
                {texts.read}
              </Button>
            </div>
          </form>
        )}
        <ReadingHistory key={opened} />
      </div>
    </main>
  )
}

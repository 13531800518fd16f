/*
 * Switches one dialog between the folder, a saved book and a new book, with the choice kept in
 * local state. A saved book loads its pages by id, while a new one builds them from chat answers
 * and sends them to the service only on save. Both share BookBox, whose title holds the way back
 * to the folder and the editable name. Saving a new book ends the choice of answers and then leads
 * to the folder.
 */
import { Button } from 'antd'
import { getDefaultStore } from 'jotai'
import { type ReactNode, useState } from 'react'
import type { StoryPage } from '../../../shared/service/agents'
import { answerText, type ChatAnswerRecord, firstText, pictureOfAnswer } from '../../conversation'
import { currentChatId } from '../../conversationList'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useLoaded } from '../../shell/useLoaded'
import { MediaBox } from '../MediaBox'
import { BookFolder } from './BookFolder'
import type { PictureBookModalInfo } from './bookInfo'
import { BookName } from './BookName'
import { BookPages } from './BookPages'
import css from './books.module.css'
import { getStoryBook, saveStoryBook, updateStoryBook } from './booksApi'
import { shareBook } from './shareBook'

interface PictureBookViewProps {
  vmProps: PictureBookModalInfo
  onClose: () => void
}

/** Picture books: the folder of saved ones, one of them, or a new one made of answers. */
export function PictureBookView({ vmProps, onClose }: PictureBookViewProps) {
  // vmProps only sets where the dialog starts. Later moves happen here, so a change of vmProps
  // alone doesn't switch the view.
  const [info, setInfo] = useState(vmProps)
  const showFolder = (): void => setInfo({ show: 'list' })
  if (info.show === 'create') return <NewBook {...info} onFolder={showFolder} onClose={onClose} />
  if (info.show === 'detail') return <SavedBook {...info} onFolder={showFolder} onClose={onClose} />
  return (
    <MediaBox title="绘本夹" size="wide" onClose={onClose}>
      <BookFolder onOpen={({ id, name }) => setInfo({ show: 'detail', bookId: id, bookTitle: name })} />
    </MediaBox>
  )
}

interface OpenBookProps {
  onFolder: () => void
  onClose: () => void
}

interface BookBoxProps extends OpenBookProps {
  name: string
  onRename: (name: string) => void
  isSaving?: boolean
  holdsWork?: boolean
  children: ReactNode
  footer?: ReactNode
}

/**
 * Takes out what the title needs and hands the rest, such as onClose, holdsWork and footer, on to
 * MediaBox.
 */
const BookBox = ({ name, onRename, isSaving, onFolder, ...box }: BookBoxProps) => (
  <MediaBox
    {...box}
    size="wide"
    title={
      <span className={css.title}>
        <button type="button" onClick={onFolder}>
          &lt;返回绘本夹
        </button>
        <BookName name={name} onRename={onRename} isFixed={isSaving} />
      </span>
    }
  />
)

function SavedBook({ bookId, bookTitle, ...rest }: OpenBookProps & Extract<PictureBookModalInfo, { show: 'detail' }>) {
  const [name, setName] = useState(bookTitle)
  // An answer without a list becomes a book without pages. Left undefined, it would look as if it
  // were still loading.
  const { value: pages, isFailed, retry } = useLoaded(async () => (await getStoryBook(bookId)) ?? [])
  const rename = async (next: string): Promise<void> => {
    // The new name shows at once, before the service has agreed.
    setName(next)
    try {
      await updateStoryBook(bookId, next)
      void popups.message.success('修改成功')
    } catch (error) {
      // Here name is still the one from before the change, as this function closed over it.
      setName(name)
      tellFailure(error, '没能修改，请重试')
    }
  }
  return (
    <BookBox {...rest} name={name} onRename={(next) => void rename(next)}>
      {isFailed ? (
        <StateNotice kind="failed" title="没能打开绘本" action={{ label: '重试', onClick: retry }} />
      ) : pages ? (
        <BookPages pages={pages} />
      ) : (
        <LoadingRows count={4} />
      )}
    </BookBox>
  )
}

/**
 * Both the starting name and the mark for unsaved work: the box holds work while the name differs
 * from it, so changing it back releases the box.
 */
const NEW_NAME = '新增绘本故事一'

/**
 * Turns an answer into a page. Its sid serves twice: as the id that keys the page in the list and
 * as the sid by which it is read aloud.
 */
const pageOf = (answer: ChatAnswerRecord): StoryPage => {
  const sid = firstText(answer.sid)
  return { id: sid, sid, message: answerText(answer), url: pictureOfAnswer(answer) }
}

function NewBook({
  bookNewData,
  clearStatus,
  onFolder,
  onClose,
}: OpenBookProps & Extract<PictureBookModalInfo, { show: 'create' }>) {
  const [name, setName] = useState(NEW_NAME)
  // Built once on mount, so the pages stay the same while the book is named and saved.
  const [pages] = useState(() => bookNewData.map(pageOf))
  const [isSaving, setSaving] = useState(false)

  const save = async (isShared: boolean): Promise<void> => {
    // One save at a time, also for the share button, which saves first.
    if (isSaving) return
    setSaving(true)
    try {
      // The first page's picture becomes the cover.
      const storyBook = { chatId: getDefaultStore().get(currentChatId), name, url: pages[0]?.url ?? '' }
      const id = await saveStoryBook({ storyBook, list: pages.map(({ message, url }) => ({ message, url })) })
      void popups.message.success('收藏成功！')
      // Not awaited: shareBook tells its own failure, and a missing link must not make the
      // finished save look failed.
      if (isShared) void shareBook(id ?? '')
      clearStatus()
      onFolder()
    } catch (error) {
      // Only a failure unlocks the buttons and the name. After a success onFolder takes this view
      // away.
      setSaving(false)
      tellFailure(error, '没能收藏，请重试')
    }
  }
  return (
    <BookBox
      name={name}
      onRename={setName}
      isSaving={isSaving}
      holdsWork={name !== NEW_NAME}
      onFolder={onFolder}
      onClose={onClose}
      footer={
        <>
          <Button disabled={isSaving} onClick={() => void save(true)}>
            分享
          </Button>
          <Button type="primary" loading={isSaving} onClick={() => void save(false)}>
            收藏绘本
          </Button>
        </>
      }
    >
      <BookPages pages={pages} />
    </BookBox>
  )
}

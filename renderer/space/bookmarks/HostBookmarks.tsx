/*
 * Lists the bookmarks that the host keeps and lets the user open, add, edit and remove them. The
 * host's list is the only source: each change is sent there, and after it succeeds the whole list
 * is read again, so nothing is altered locally. One dialog serves both adding and editing.
 */
import { Button } from 'antd'
import { useCallback, useEffect, useState } from 'react'
import type { Bookmark } from '../../../shared/channels/tabs'
import { ask } from '../../shell/host'
import { handleNavigate } from '../../shell/navigation'
import { isWebAddress } from '../../shell/openLink'
import { tellFailure } from '../../shell/tellFailure'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { PageHeader } from '../../shell/ui/page/PageHeader'
import { Row, RowList } from '../../shell/ui/rows/Row'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { BookmarkDialog } from './BookmarkDialog'

/** Web pages that the user has marked, as the host keeps them. */
export function HostBookmarks({ title }: { title: string }) {
  // Either the list or a word for why there is none, so the view has to check for an array before
  // it reads entries.
  const [bookmarks, setBookmarks] = useState<Bookmark[] | 'loading' | 'failed'>('loading')
  // Undefined: no dialog. An empty object: a new bookmark. A bookmark with its id: that one is
  // edited.
  const [edited, setEdited] = useState<Partial<Bookmark>>()
  // Handles its own failure and so doesn't reject. It doesn't go back to "loading" either: the
  // former rows, or the failure notice, stay until the answer is there.
  const load = useCallback(
    (): Promise<void> =>
      ask('bookmark:list').then(setBookmarks, (error: unknown) => {
        console.warn('The bookmarks were not loaded', error)
        setBookmarks('failed')
      }),
    [],
  )
  // The `void` keeps the promise from being returned, since React would take a returned value for
  // the cleanup. As load keeps its identity, this runs on mounting and not after each render.
  useEffect(() => void load(), [load])

  // Takes work that has already begun, as the request is made where the argument is written.
  const change = async (work: Promise<unknown>): Promise<void> => {
    try {
      await work
      // Reached only when the change succeeded. If this reading fails, the notice in place of the
      // list tells it, not the message below.
      await load()
    } catch (error) {
      tellFailure(error, '书签没有保存，请重试')
    }
  }
  // The title is renamed because the component's own title, the heading, has that name.
  const save = ({ id, title: name, url }: Pick<Bookmark, 'title' | 'url'> & { id?: string }): void => {
    // The dialog closes at once, before the host has answered; a failure is told by a message over
    // the list.
    setEdited(undefined)
    void change(id ? ask('bookmark:edit', id, name, url) : ask('bookmark:add', name, url))
  }
  return (
    <>
      <PageHeader title={title} drawn>
        <Button onClick={() => setEdited({})}>添加书签</Button>
      </PageHeader>
      {bookmarks === 'loading' && <LoadingRows />}
      {bookmarks === 'failed' && (
        <StateNotice kind="failed" title="没能加载" action={{ label: '重试', onClick: () => void load() }} />
      )}
      {Array.isArray(bookmarks) && bookmarks.length === 0 && (
        <StateNotice kind="empty" title="还没有书签" advice="把常看的网页放在这里。" />
      )}
      {Array.isArray(bookmarks) && (
        <RowList label={title}>
          {bookmarks.map((one) => (
            <Row
              key={one.id}
              icon={isWebAddress(one.favicon) ? <img src={one.favicon} alt="" /> : <Icon name="globe" />}
              title={<span title={one.url}>{one.title || one.url}</span>}
              end={URL.canParse(one.url) && new URL(one.url).host}
              actions={
                <>
                  <IconButton icon="edit" label={`编辑${one.title}`} onClick={() => setEdited(one)} />
                  <IconButton
                    icon="trash"
                    label={`删除${one.title}`}
                    onClick={() => void change(ask('bookmark:remove', one.id))}
                  />
                </>
              }
              onOpen={() => void handleNavigate(one.url)}
            />
          ))}
        </RowList>
      )}
      {edited && <BookmarkDialog bookmark={edited} onSave={save} onClose={() => setEdited(undefined)} />}
    </>
  )
}

/*
 * Lets the user choose a role for each story of a picture book. The roles on offer and those
 * already saved are loaded for the conversation; the saved ones go into bookRolesAtom, and the
 * view reads the current story's choice from storyRolesAtom. A story without a choice gets the
 * picker, one with a choice gets a line that names it. During loading and saving,
 * areRolesPendingAtom holds back questions.
 */
import { Button } from 'antd'
import { useAtomValue, useSetAtom } from 'jotai'
import { useEffect, useState } from 'react'
import { areRolesPendingAtom, lastChildChatIdAtom, bookRolesAtom, storyRolesAtom } from '../../../conversation'
import type { StoryRole } from '../../../../shared/service/agents'
import type { Id } from '../../../../shared/service/endpoint'
import { getBookRoles, getStoryRoles, saveStoryRoles } from '../../../agents'
import { currentChatId, useBotStore } from '../../../conversationList'
import { tellFailure } from '../../../shell/tellFailure'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import { Picture } from '../../../shell/ui/things/Picture'
import { useLoaded } from '../../../shell/useLoaded'
import css from './companions.module.css'

/**
 * Roles in one batch of the picker.
 */
const PAGE = 9

/** In a picture book, each story begins with the choice of its role. */
export function Story() {
  const chatId = useAtomValue(currentChatId)
  const isBook = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel === 'pictureBook')
  // The key makes another conversation start afresh, with its own loading and no roles left from
  // the last one.
  return isBook && chatId !== '' && <RolesOfBook key={chatId} chatId={chatId} />
}

function RolesOfBook({ chatId }: { chatId: Id }) {
  const story = useAtomValue(lastChildChatIdAtom)
  const chosen = useAtomValue(storyRolesAtom)
  const {
    value: roles,
    isFailed,
    retry,
  } = useLoaded(async () => {
    // Both lists are needed: if either request fails, the whole load fails and can be retried.
    const [all, saved] = await Promise.all([getStoryRoles(), getBookRoles(chatId)])
    // Stored before the roles are returned, so the picker doesn't come up for a story before its
    // saved choice is known.
    bookRolesAtom.setIn(chatId, saved ?? [])
    return all ?? []
  })
  // A failed load isn't pending, so questions aren't held back behind the error notice.
  useRolesPending(!roles && !isFailed)
  if (isFailed) return <StateNotice kind="failed" title="没能加载角色" action={{ label: '重试', onClick: retry }} />
  if (!roles) return <LoadingRows count={3} />
  // A list or an empty id names no single story to choose a role for.
  if (Array.isArray(story) || story === '') return null
  if (chosen.length > 0) {
    return (
      <p className={css.chosen}>
        本篇角色
        {chosen.map(({ id, name, imageUrl }) => (
          <span key={id}>
            {imageUrl && <Picture src={imageUrl} />}
            {name}
          </span>
        ))}
      </p>
    )
  }
  // The key gives each story a new picker, without the page and choice of the one before.
  return <StoryRolePicker key={story} roleList={roles} chatId={chatId} currentChildId={story} />
}

/** A question that is sent meanwhile waits. It is judged once the composer is drawn with the roles. */
function useRolesPending(isPending: boolean): void {
  const setPending = useSetAtom(areRolesPendingAtom)
  useEffect(() => {
    if (!isPending) return
    setPending(true)
    // Runs when the wait ends and also on unmount, so leaving in the middle of a load or save
    // doesn't block questions for good.
    return () => setPending(false)
  }, [isPending, setPending])
}

interface StoryRolePickerProps {
  roleList: readonly StoryRole[]
  chatId: Id
  /** The story that the role is chosen for. */
  currentChildId: Id
}

function StoryRolePicker({ roleList, chatId, currentChildId }: StoryRolePickerProps) {
  const [page, setPage] = useState(0)
  const [chosen, setChosen] = useState<StoryRole>()
  const [isSaving, setSaving] = useState(false)
  // Rounded up: 20 roles make 3 pages of 9, 9 and 2.
  const pages = Math.ceil(roleList.length / PAGE)
  useRolesPending(isSaving)

  const save = async (): Promise<void> => {
    if (!chosen) return
    setSaving(true)
    try {
      // Saved first, as the list that is read next should hold the choice.
      await saveStoryRoles({ storyRoles: [chosen], chatId, childChatId: currentChildId })
      // the choice is saved, whether or not the list can be read again and holds it already
      const saved = await getBookRoles(chatId).catch(() => undefined)
      // If the list couldn't be read, the known one is the base. The choice is appended unless the
      // story has an entry already, so it isn't doubled. Ids are compared as strings, so 5 and '5'
      // are the same story.
      bookRolesAtom.setIn(chatId, (known) => {
        const roles = saved ?? known
        const isThere = roles.some(({ childChatId }) => String(childChatId) === String(currentChildId))
        return isThere ? roles : [...roles, { ...chosen, childChatId: currentChildId }]
      })
    } catch (error) {
      // After a success the saving state stays on until the picker is unmounted, so the choice
      // can't be sent twice in between.
      setSaving(false)
      tellFailure(error, '角色没能保存，请重试')
    }
  }
  return (
    <section className={css.roles} aria-labelledby="story-roles">
      <header>
        <h2 id="story-roles">请先选择角色形象</h2>
        {pages > 1 && (
          <Button
            size="small"
            onClick={() => {
              // The last batch leads back to the first: with 3 pages, page 2 gives (2 + 1) % 3 =
              // 0. The choice is dropped because its picture is no longer in view.
              setPage((page + 1) % pages)
              setChosen(undefined)
            }}
          >
            换一批
          </Button>
        )}
      </header>
      <div>
        {roleList.slice(page * PAGE, (page + 1) * PAGE).map(
          (role) =>
            role.imageUrl && (
              <button
                key={role.id}
                type="button"
                aria-label={role.name}
                title={role.name}
                aria-pressed={chosen?.id === role.id}
                onClick={() => setChosen(role)}
              >
                <Picture src={role.imageUrl} />
              </button>
            ),
        )}
      </div>
      <Button type="primary" disabled={!chosen} loading={isSaving} onClick={() => void save()}>
        开始共创
      </Button>
    </section>
  )
}

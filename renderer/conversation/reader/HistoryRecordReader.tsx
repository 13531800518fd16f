/*
 * Displays a stored conversation for reading only. The hook supplies a state and the topics;
 * loaded topics are laid out in a viewport, and every other case, an empty conversation included,
 * falls to a notice. Within a topic come the turns first, then the plain records grouped into
 * stretches, and last the links to its files. The same chatId ties the layout, the scrolling
 * viewport and the cited sources to this conversation.
 */
import type { Id } from '../../../shared/service/endpoint'
import { BesideLayout, PictureLayer } from '../../preview'
import { StateNotice } from '../../shell/ui/StateNotice'
import { ConversationSkeleton } from '../viewport/ConversationSkeleton'
import { ConversationViewport } from '../viewport/ConversationViewport'
import type { ChatFileEntry, DialogTreeItem } from '../records'
import { firstText } from '../values'
import css from '../viewport/conversation.module.css'
import { Entry, intoStretches, Stretch } from '../nearby/Stretch'
import { ConversationAnswer } from '../timeline/ConversationAnswer'
import { LegacyAnswerView } from '../timeline/LegacyAnswerView'
import { NewLineTurnList } from '../turns/NewLineTurnList'
import { Question } from '../turns/Question'
import type { TurnSlots } from '../turns/TurnView'
import { CitedSources } from '../sources/CitedSources'
import { useStoredConversation } from './useStoredConversation'

/** Shows a conversation that can't be continued. */
export function HistoryRecordReader({ chatId }: { chatId: Id }) {
  const { stored, retry } = useStoredConversation(chatId)
  return (
    <BesideLayout conversation={chatId}>
      <section aria-label="历史记录阅读器" aria-busy={stored.state === 'loading'} className={css.conversation}>
        {stored.state === 'loaded' && stored.trees.length > 0 ? (
          <ConversationViewport followKey={chatId} className={css.viewport}>
            {stored.trees.map((tree) => (
              <Topic key={tree.chatId} tree={tree} />
            ))}
          </ConversationViewport>
        ) : (
          <Notice state={stored.state} onRetry={retry} />
        )}
        <CitedSources conversation={chatId} />
        <PictureLayer />
      </section>
    </BesideLayout>
  )
}

/**
 * The keys are the states other than "loading", and Notice takes its type from them, so a new
 * state needs a text here. The text for "loaded" appears only when there are no topics.
 */
const notices = {
  failed: '历史记录加载失败，请重试',
  expired: '登录状态已更新，请重新打开记录',
  loaded: '此记录暂无可显示内容。',
}

function Notice({ state, onRetry }: { state: 'loading' | keyof typeof notices; onRetry: () => void }) {
  if (state === 'loading') return <ConversationSkeleton contentOnly />
  const title = notices[state]
  // Only a failed load offers a retry; an expired login asks the user to open the record again
  // instead.
  if (state !== 'failed') return <StateNotice kind="empty" title={title} />
  return <StateNotice kind="failed" title={title} action={{ label: '重试', onClick: onRetry }} />
}

/**
 * Defined once outside the components, so the turn list receives the same function on each render.
 */
const renderResult: TurnSlots['renderResult'] = (_turn, answer) => <ConversationAnswer text={answer} />

/**
 * Serves as filter input, link target and React key alike, so the address that was checked is the
 * one that is opened.
 */
const addressOf = ({ fileUrl, url }: ChatFileEntry): string => firstText(fileUrl, url)

/**
 * A record counts as an answer if its origin says so or if it has a sid; the origin is then set to
 * "resp" to suit the answer view. Everything else is shown as a question.
 */
function Topic({ tree }: { tree: DialogTreeItem }) {
  // The normalized list wins even when it is empty, because ?? moves on only from null or
  // undefined.
  const records = tree.normalizedNewHistoryList ?? tree.historyList ?? []
  // Only https addresses become links, in whatever letter case the scheme is written; files with
  // another address or none are left out, and with none left the whole entry disappears.
  const files = (tree.chatFileListNoReq ?? []).filter((file) => /^https:\/\//i.test(addressOf(file)))
  return (
    <>
      <NewLineTurnList turns={tree.normalizedNewHistoryTurns ?? []} renderResult={renderResult} />
      {intoStretches(records).map(({ part, seenFirst }, index) => (
        <Stretch key={index} texts={part.map(({ message }) => message)} seenFirst={seenFirst}>
          {part.map((record, position) => (
            <Entry key={position}>
              {record.origin === 'resp' || record.sid ? (
                <LegacyAnswerView answer={{ ...record, origin: 'resp' }} index={records.length - 1 - position} />
              ) : (
                <Question request={record} />
              )}
            </Entry>
          ))}
        </Stretch>
      ))}
      {files.length > 0 && (
        <Entry>
          {files.map((file) => (
            <a key={addressOf(file)} href={addressOf(file)} target="_blank" rel="noopener" className={css.file}>
              {firstText(file.fileName, file.name) || '历史附件'}
            </a>
          ))}
        </Entry>
      )}
    </>
  )
}

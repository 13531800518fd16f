/*
 * Shows a stored conversation for reading only. The hook delivers a state, and from it the reader
 * picks a skeleton, a notice, the caller's `Silent` or the conversation itself. Each tree becomes
 * a `Topic`, which draws the turns of the newer protocol first, then the older records in
 * stretches, then the attached files. The caller's `Actions` reach newer answers through a render
 * prop and older ones through the page slots.
 */
import { type ComponentType, type ReactNode, useMemo } from 'react'
import {
  type ChatAnswerRecord,
  type ChatFileEntry,
  type ChatQuestionRecord,
  type ChatRecord,
  type DialogTreeItem,
  textOfRecord,
  firstText,
} from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'
import { BesideLayout, PictureLayer } from '../../preview'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { ConversationSkeleton } from '../viewport/ConversationSkeleton'
import { ConversationViewport } from '../viewport/ConversationViewport'
import css from '../viewport/conversation.module.css'
import { Entry, intoStretches, Stretch } from '../nearby/Stretch'
import { ConversationAnswer } from '../timeline/ConversationAnswer'
import { LegacyAnswerView } from '../timeline/LegacyAnswerView'
import { PageSlots } from '../pieces/pageSlots'
import { NewLineTurnList } from '../turns/NewLineTurnList'
import { Question } from '../turns/Question'
import type { TurnSlots } from '../turns/TurnView'
import { CitedSources } from '../sources/CitedSources'
import { useStoredConversation } from './useStoredConversation'

/**
 * `question` is left out when none can be found for the answer. Older answers come without `text`,
 * so an action has to read theirs from `answer`.
 */
export interface ReaderActionsProps {
  answer: ChatAnswerRecord
  question?: ChatQuestionRecord
  /** Of an answer of the newer protocol. */
  text?: string
}

interface HistoryRecordReaderProps {
  chatId: Id
  /** Above the conversation, in its column; not above what `Silent` shows in its place. */
  note?: ReactNode
  /** Under each answer: what needs no further question. */
  Actions?: ComponentType<ReaderActionsProps>
  /** In place of a conversation in which nothing was said; shows the notice when it has nothing to show, either. */
  Silent?: ComponentType<{ chatId: Id; notice: ReactNode }>
}

/** Shows a conversation that can't be continued. */
export function HistoryRecordReader({ chatId, note, Actions, Silent }: HistoryRecordReaderProps) {
  const { stored, retry } = useStoredConversation(chatId)
  // `every` is true for an empty list, so a record without trees is replaced as well. While
  // loading or after a failure nothing is replaced, since it isn't known yet whether anything was
  // said.
  const isReplaced = stored.state === 'loaded' && Silent !== undefined && stored.trees.every(isSilent)
  return (
    <BesideLayout conversation={chatId}>
      <section aria-label="历史记录阅读器" aria-busy={stored.state === 'loading'} className={css.conversation}>
        {stored.state !== 'loading' && !isReplaced && note}
        {isReplaced ? (
          <Silent
            key={chatId}
            chatId={chatId}
            notice={
              <>
                {note}
                <Notice state="loaded" onRetry={retry} />
              </>
            }
          />
        ) : stored.state === 'loaded' && stored.trees.length > 0 ? (
          <ConversationViewport followKey={chatId} className={css.viewport}>
            {stored.trees.map((tree) => (
              <Topic key={tree.chatId} tree={tree} Actions={Actions} />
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
 * A missing list counts like an empty one. A tree that has only files is not silent.
 */
const isSilent = (tree: DialogTreeItem): boolean =>
  [tree.historyList, tree.normalizedNewHistoryList, tree.normalizedNewHistoryTurns, tree.chatFileListNoReq].every(
    (list) => !list?.length,
  )

/**
 * The keys are the states of the hook apart from `loading`, so Notice can look its title up
 * directly. A new state there needs a text here.
 */
const notices = {
  failed: '历史记录加载失败，请重试',
  expired: '登录状态已更新，请重新打开记录',
  loaded: '此记录暂无可显示内容。',
}

/**
 * Only a failed request offers a retry. After a change of session the record has to be opened
 * again, and an empty record would not change by asking once more.
 */
function Notice({ state, onRetry }: { state: 'loading' | keyof typeof notices; onRetry: () => void }) {
  if (state === 'loading') return <ConversationSkeleton contentOnly />
  const title = notices[state]
  if (state !== 'failed') return <StateNotice kind="empty" title={title} />
  return <StateNotice kind="failed" title={title} action={{ label: '重试', onClick: onRetry }} />
}

/**
 * It stands outside the component so that NewLineTurnList gets the same function at every drawing.
 */
const renderResult: TurnSlots['renderResult'] = (_turn, answer) => <ConversationAnswer text={answer} />

/**
 * The filter, the key and the link all take the address from here, so what was checked is what is
 * opened.
 */
const addressOf = ({ fileUrl, url }: ChatFileEntry): string => firstText(fileUrl, url)

/** Old records don't tell what they are. */
const withOrigin = (record: ChatRecord): ChatRecord =>
  record.origin === 'resp' || record.sid ? { ...record, origin: 'resp' } : { ...record, origin: 'req' }

function Topic({ tree, Actions }: { tree: DialogTreeItem } & Pick<HistoryRecordReaderProps, 'Actions'>) {
  // `??` passes over a list only when it is missing: an empty normalized list still wins over
  // `historyList`. The memo keeps the records the same objects while the tree stays the same, and
  // `slots` depends on that.
  const records = useMemo(() => (tree.normalizedNewHistoryList ?? tree.historyList ?? []).map(withOrigin), [tree])
  const slots = useMemo(
    () => ({
      renderLegacyActions: (answer: ChatAnswerRecord, index: number) => {
        // `index` counts back from the last record, and the one before the answer is wanted. With
        // four records, index 0 gives 4 - 2 - 0 = 2, the third record. For the very first record
        // the place is -1, which yields undefined and so no question. A neighbour that is itself
        // an answer isn't taken for a question, either.
        const question = records[records.length - 2 - index]
        return Actions && <Actions answer={answer} question={question?.origin === 'req' ? question : undefined} />
      },
    }),
    [records, Actions],
  )
  // Files without an https address are left out altogether, so no other scheme gets into `href`.
  // The `i` flag admits capitals in the scheme.
  const files = (tree.chatFileListNoReq ?? []).filter((file) => /^https:\/\//i.test(addressOf(file)))
  return (
    <PageSlots value={slots}>
      <NewLineTurnList
        turns={tree.normalizedNewHistoryTurns ?? []}
        renderResult={renderResult}
        renderActions={({ request, response, answer }) =>
          Actions && response && <Actions answer={response} question={request ?? undefined} text={answer} />
        }
      />
      {intoStretches(records).map(({ part, seenFirst }, index) => (
        <Stretch key={index} texts={part.map(textOfRecord)} seenFirst={seenFirst}>
          {part.map((record, position) => (
            <Entry key={position}>
              {record.origin === 'resp' ? (
                <LegacyAnswerView answer={record} index={records.length - 1 - position} />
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
    </PageSlots>
  )
}

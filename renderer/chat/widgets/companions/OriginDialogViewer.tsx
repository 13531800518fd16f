/*
 * Lets the user look up the conversation from which an agent was recommended. The question carries
 * a reference to that conversation; a button under it opens a dialog that loads the records and
 * draws them as messages for reading. From there the user can go to the original conversation
 * itself, which needs a second request to find its id. Films and voices aren't played here: their
 * buttons point to the original conversation.
 */
import { Button, Modal } from 'antd'
import { useAtomValue } from 'jotai'
import { useState } from 'react'
import { type ChatQuestionRecord, type ChatSession, firstText, isBusy, parseFields } from '../../../conversation'
import type { OriginRecord } from '../../../../shared/service/conversations'
import {
  getNormalChatInfo,
  getOriginDialog,
  mayLeave,
  stayHere,
  openConversation,
  tellAnswering,
} from '../../../conversationList'
import { MarkdownAnswer } from '../../../markdown'
import { popups } from '../../../shell/popups'
import { avatar } from '../../../shell/state/account'
import { tellFailure } from '../../../shell/tellFailure'
import { Avatar } from '../../../shell/ui/things/Avatar'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { ProductLogo } from '../../../shell/ui/marks/ProductLogo'
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import { Picture } from '../../../shell/ui/things/Picture'
import { useLoaded } from '../../../shell/useLoaded'
import css from './companions.module.css'
import { useFocusReturn } from '../../../shell/ui/floating/useFocusReturn'

/**
 * One of the two references is sent, never both.
 */
type Origin = { normalSid: string } | { normalReqId: string }

/** A request that the service hasn't named yet is found by its answer. */
function originOf({ jumpNormalReqId, jumpNormalSid }: ChatQuestionRecord): Origin {
  const normalReqId = firstText(jumpNormalReqId)
  // A request id such as temp_5 is a provisional one, so the sid of the answer is used in its
  // place.
  return normalReqId.includes('temp') ? { normalSid: firstText(jumpNormalSid) } : { normalReqId }
}

/** A question to an agent that was recommended in another conversation, with the way to that one. */
export function QuestionWithOrigin({ request, session }: { request: ChatQuestionRecord; session: ChatSession }) {
  const [isOpen, setOpen] = useState(false)
  const handleClick = (): void => {
    // While an answer is running the dialog doesn't open, and the user is told why.
    if (isBusy(session.state)) tellAnswering()
    else setOpen(true)
  }
  return (
    <>
      {request.message}
      <button type="button" className={css.origin} onClick={handleClick}>
        查看引用上下文
      </button>
      {isOpen && <OriginDialogViewer origin={originOf(request)} onClose={() => setOpen(false)} />}
    </>
  )
}

/** The conversation that led to the agent, for reading. */
function OriginDialogViewer({ origin, onClose }: { origin: Origin; onClose: () => void }) {
  useFocusReturn()
  // A null answer becomes an empty list. Undefined records can then mean loading, and an empty
  // list the notice that there is no content.
  const { value: records, isFailed, retry } = useLoaded(async () => (await getOriginDialog(origin)) ?? [])
  const goBack = async (): Promise<void> => {
    if (!(await mayLeave())) return
    // Taken before the request and asked after it: if the user has gone elsewhere meanwhile, a
    // late answer must not pull them away.
    const isStillHere = stayHere()
    try {
      const chat = await getNormalChatInfo(origin)
      if (!isStillHere()) return
      // Goes to the catch below, so a conversation that no longer exists is reported like a failed
      // request, and the dialog stays open.
      if (!chat?.rootChatId) throw new Error('The conversation is gone')
      // The dialog closes once the target is known, before the other conversation is opened.
      onClose()
      await openConversation({ id: chat.rootChatId })
    } catch (error) {
      tellFailure(error, '没能打开原始对话')
    }
  }
  return (
    <Modal
      open
      title={`与Ondrel的对话记录\u00a0\u00a0${records?.[0]?.createTime.slice(0, 10) ?? ''}`}
      width={700}
      centered
      className="view-origin-dialog"
      closable={{ 'aria-label': '关闭' }}
      footer={<Button onClick={() => void goBack()}>返回原始对话</Button>}
      onCancel={onClose}
    >
      <div className={css.history} tabIndex={0} role="region" aria-label="对话记录">
        {isFailed && <StateNotice kind="failed" title="没能加载对话记录" action={{ label: '重试', onClick: retry }} />}
        {!isFailed && !records && <LoadingRows />}
        {records?.length === 0 && <StateNotice kind="empty" title="这段对话里没有内容" />}
        {records?.map((record, index) => (
          <Message key={index} record={record} />
        ))}
      </div>
    </Modal>
  )
}

/**
 * Types that are shown as a film button in place of their text.
 */
const FILMS = ['video', 'multi_video', 'multi_image_url', 'multi_video_edited']

function Message({ record }: { record: OriginRecord }) {
  const picture = useAtomValue(avatar)
  const { reqId, message, type = '', thumbUrl } = record
  // A record without a request id is drawn as the user's own message, any other as an answer.
  if (!reqId) {
    return (
      <div className={css.message}>
        <Avatar src={picture} name="我" kind="person" size={24} />
        <p>{message}</p>
      </div>
    )
  }
  // The three blocks below aren't exclusive: multi_audio gets the play button with the spoken text
  // and also the Markdown, from which the instruction block is cut. Plain audio gets no Markdown.
  const isFilm = FILMS.includes(type)
  return (
    <div className={css.message}>
      <ProductLogo width={20} height={24} />
      <div>
        {isFilm && (
          <button type="button" className={css.film} onClick={() => void popups.message.info('请返回原始对话查看视频')}>
            {thumbUrl && <Picture src={thumbUrl} />}
            查看视频
          </button>
        )}
        {(type === 'audio' || type === 'multi_audio') && (
          <>
            <Button size="small" onClick={() => void popups.message.info('请返回原始对话收听音频')}>
              播放
            </Button>
            <p>{spokenText(message)}</p>
          </>
        )}
        {!isFilm && type !== 'audio' && (
          <MarkdownAnswer
            mdText={message.replace(INSTRUCTION, '')}
            from="cw"
            isAnswerComplete
            showStreamingCursor={false}
          />
        )}
      </div>
    </div>
  )
}

/** What a voice is to say stands in a block for programs. */
const INSTRUCTION = /```multi_audio_instruction\s*([^]*?)(?:```|$)/
/**
 * Takes the text inside the block, parses it as fields and returns its content: a block with
 * {"content":"Hi"} gives Hi. A block that isn't closed is read to the end of the message. The
 * pattern has no g flag, so exec starts from the beginning each time.
 */
const spokenText = (message: string): string => firstText(parseFields(INSTRUCTION.exec(message)?.[1] ?? '')?.content)

/**
 * What comes for the chat's next question from elsewhere: other windows, and files dropped on the desk. Loaded when the
 * first thing comes.
 */
import { getDefaultStore } from 'jotai'
import { newPromptAtom } from '../chat'
import {
  buttonsInfo,
  chatUploadFilesAtom,
  draftPicturesAtom,
  openDraft,
  pictureLimit,
  uploadsFor,
} from '../conversation'
import { currentChatId, deskModeAtom } from '../conversationList'
import { eventBus } from '../shell/eventBus'
import { popups } from '../shell/popups'
import { isUsableFile, type UploadType } from '../uploads'
import type { WorkbenchDesk } from './WorkbenchDesk'

const { get, set } = getDefaultStore()

/** A text that the user may still change. */
export function takePrompt(desk: WorkbenchDesk, prompt: string): void {
  if (openComposer(desk)) set(newPromptAtom, prompt)
}

export function takeFiles(desk: WorkbenchDesk, files: readonly File[], type: UploadType): void {
  if (openComposer(desk)) uploadsFor(type).receive(type, files)
}

export function takePictures(desk: WorkbenchDesk, files: readonly File[]): void {
  const most = pictureLimit()
  if (files.length > most) void popups.message.warning(`请上传少于${most}个图片文件~`)
  else if (openComposer(desk)) {
    if (files.length + get(draftPicturesAtom).length > most) void popups.message.warning('最多上传四张图片')
    else openDraft().pictures.add(files)
  }
}

/** Things for the next question begin a conversation, or join what is attached or chosen for it already. */
function openComposer(desk: WorkbenchDesk): boolean {
  const isWaiting = get(chatUploadFilesAtom).length + get(draftPicturesAtom).length > 0
  const isNew = get(deskModeAtom) === 'chat' && get(currentChatId) === ''
  return isWaiting || isNew ? desk.showChat() : desk.newTask('chat')
}

/** Files that were dropped anywhere on the desk. */
export function takeDropped(desk: WorkbenchDesk, dropped: readonly File[]): void {
  const files = dropped.filter(isUsableFile)
  for (const file of dropped) {
    if (!files.includes(file)) void popups.message.error(`不支持 "${file.name}" 类型上传`)
  }
  const [first] = files
  if (!first) return
  if (desk.surface === 'space') return desk.keepFiles(files)
  const { buttonsName } = get(buttonsInfo)
  if (buttonsName === 'help_read') {
    if (files.every(({ name }) => /\.pdf$/i.test(name))) uploadsFor('Reading').pick('Reading', files)
    else void popups.message.warning('阅读理解仅支持上传 PDF 文件')
    return
  }
  if (buttonsName !== 'answer_question') return desk.takeFiles(files, 'AllFiles')
  const isPicture = files.length === 1 && /\.(jpe?g|png|bmp|webp)$/i.test(first.name)
  if (isPicture) eventBus.emit('drag-upload-image-for-math', first)
  else void popups.message.warning('解题答疑仅支持上传单张图片')
}

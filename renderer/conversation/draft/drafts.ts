import { atom, getDefaultStore } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'
import { currentChatId, deskModeAtom, followConversation, onAdoption, placeAtom, placeOf } from '../../conversationList'
import { bringBack, KeptTexts } from '../../shell/state/textsAcrossReloads'
import { type FileQueue, readingUploads, type UploadType } from '../../uploads'
import type { Question } from '../asking/question'
import { enabledPluginIds } from '../plugins'
import { ChatDraft } from './ChatDraft'

const atoms = getDefaultStore()

/** By account and conversation; a new conversation has an empty id. */
const drafts = new Map<string, ChatDraft>()
const kept = new KeptTexts('chat', () => [...drafts].map(([place, draft]) => [place, draft.forReload]))

export function draftOf(chatId: Id): ChatDraft {
  const place = placeOf(chatId)
  const known = drafts.get(place)
  if (known) return known
  const draft = new ChatDraft(chatId)
  bringBack((text) => draft.restore(text), kept.take(place))
  draft.onChange(() => (draft.isBlank ? kept.writeAtOnce() : kept.writeSoon()))
  drafts.set(place, draft)
  return draft
}

/** Of the open conversation. */
export const openDraftAtom = atom((get) => {
  get(placeAtom) // of another account it is another one
  return draftOf(get(currentChatId))
})
export const openDraft = (): ChatDraft => atoms.get(openDraftAtom)

const contentAtom = atom((get) => get(get(openDraftAtom).content))

// views of it, for reading alone

/** The marked passage that the question is about. */
export const quoteAtom = atom((get) => get(contentAtom).quote)
/** Text of the question being written. */
export const questionAtom = atom((get) => get(contentAtom).text)
/** Files of the next question, also those on their way. */
export const chatUploadFilesAtom = atom((get) => get(get(openDraftAtom).files.records))
/** Pictures of the next question, also those on their way. */
export const draftPicturesAtom = atom((get) => get(get(openDraftAtom).pictureList))
/** The capability of the next question; "task_helper" in work mode. */
export const buttonsInfo = atom((get) => (get(deskModeAtom) === 'work' ? taskHelper : get(contentAtom).capability))
const taskHelper = { buttonsName: 'task_helper', buttonsType: 0 }

const none: Id[] = []
/** Plugins for the next question. */
export const selectedPluginIds = atom((get) => get(contentAtom).additions.plugins?.selected ?? none)
export const usesPluginAtom = atom((get) => get(selectedPluginIds).length > 0 || get(enabledPluginIds) !== '')

// the conversation gets its id: what was typed meanwhile is its next question
onAdoption((chatId) => {
  const draft = draftOf('')
  draft.chatId = chatId
  drafts.set(placeOf(chatId), draft)
  drafts.delete(placeOf(''))
  kept.writeSoon()
})
// drafts load with the chat, and a page's address may have opened a conversation before
followConversation(({ chatId, capability, files }) => {
  const draft = draftOf(chatId)
  if (files) draft.files.restore(files, 'DataAnalysis')
  if (!draft.isBlank) return
  if (!chatId) draft.choose('')
  else if (capability?.buttonsName) draft.goOnWith(capability)
})

/** Empties the draft. What stood there goes into the open one with the returned function. */
function lift(former: ChatDraft): () => void {
  const [content, { files }, { files: pictures }] = [former.clear(), former.files.take(), former.pictures.take()]
  return () => {
    const draft = openDraft()
    draft.receive(content)
    draft.files.carry(files, former.chatId)
    draft.pictures.receive(pictures)
  }
}

/** Begins another conversation with what stands in the open one's composer. */
export function takeDraftAlong(begin: () => void): void {
  const putDown = lift(openDraft())
  begin()
  putDown()
}

/** The open conversation goes on with what waits in the composer of another one. */
export const bringDraft = (former: ChatDraft): void => lift(former)()

/** Whose list takes files of the type. */
export const uploadsFor = (type: UploadType): FileQueue => (type === 'Reading' ? readingUploads : openDraft().files)

/** If the page ends before the question has gone, it is back in its composer. The returned function ends that. */
export const holdQuestion = (chatId: Id, { forReload = '' }: Question): (() => void) =>
  kept.hold(placeOf(chatId), forReload)

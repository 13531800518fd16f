import type { BodyOf, Id } from '../../shared/service/endpoint'
import { slides, type PptGenerationParams, type PptOutlineRequest } from '../../shared/service/slides'
import { call } from '../shell/api/call'

const DEFAULT_TEMPLATE = 203

/** The template that the user picked, else the default one. */
const chosenTemplate = (): Id => sessionStorage.getItem('templateId') || DEFAULT_TEMPLATE

/** Takes minutes now and then, so it has no time limit. */
export const genOutlineAdvanced = (body: PptOutlineRequest) =>
  call(slides.createOutline, { query: { __requestKey: 'genOutline' }, body, timeLimit: Infinity })

/** Saves the outline with the conversation and resolves the draft's id. */
export async function tempSaveAdvanced(
  body: PptGenerationParams,
  chatId: Id,
  templateId?: Id,
): Promise<Id | undefined> {
  const saved = await call(slides.saveDraft, { query: { chatId, templateId }, body })
  // the service answers the id alone or a record with it
  return saved instanceof Object ? saved.id : saved
}

export const getTempSaveAdvanced = (chatId: Id) => call(slides.readDraft, { query: { chatId } })

/** Generates the deck and resolves its id. */
export const getPptModelParameter = (parameters: PptGenerationParams & { chatId: Id }) =>
  call(slides.create, {
    query: { chatId: parameters.chatId },
    body: { ...parameters, templateId: chosenTemplate() },
  })

export const likeOrDislike = (body: BodyOf<typeof slides.rate>) => call(slides.rate, { body })

export const getPptModal = () => call(slides.templates)

export const getListLanguage = () => call(slides.languages)

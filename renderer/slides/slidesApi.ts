import type { BodyOf, Id } from '../../shared/service/endpoint'
import { slides, type PptGenerationParams, type PptOutlineRequest } from '../../shared/service/slides'
import { call } from '../shell/api/call'
import { templateToSend } from './template'

/** Takes minutes now and then, so it has no time limit. */
export const genOutlineAdvanced = (body: PptOutlineRequest, signal?: AbortSignal) =>
  call(slides.createOutline, { query: { __requestKey: 'genOutline' }, body, timeLimit: Infinity, signal })

/** Stores the outline with its conversation and resolves the draft's id. */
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
export const getPptModelParameter = (parameters: PptGenerationParams & { chatId: Id }, signal?: AbortSignal) =>
  call(slides.create, {
    query: { chatId: parameters.chatId },
    body: { ...parameters, templateId: templateToSend() },
    signal,
  })

export const likeOrDislike = (body: BodyOf<typeof slides.rate>) => call(slides.rate, { body })

export const getPptModal = () => call(slides.templates)

import { asFields } from '../values'

/** The title that the service gives to what an assistant's message begins. */
export interface StageIntro {
  title: string
  messageId: string
}

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

export function getStageIntro(metadata: unknown): StageIntro | undefined {
  const { stage_intro: intro, stage_intro_message_id: id } = asFields(metadata) ?? {}
  const [title, messageId] = [trimmed(intro), trimmed(id)]
  return title && messageId ? { title, messageId } : undefined
}

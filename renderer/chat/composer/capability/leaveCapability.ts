import { getDefaultStore } from 'jotai'
import { buttonsInfo } from '../../../conversation'
import { eventBus } from '../../../shell/eventBus'
import { askPptTemplateType } from '../../../slides'
import { contentInfoOne } from '../state'
import { NO_CAPABILITY } from './capabilities'

const SLIDES = 2

/** The next question is a plain one. */
export function leaveCapability(): void {
  const { get, set } = getDefaultStore()
  if (get(buttonsInfo).buttonsType === SLIDES) set(askPptTemplateType, 0)
  set(buttonsInfo, NO_CAPABILITY)
  set(contentInfoOne, {})
  eventBus.emit('restoreTabInputTemplate', '')
}

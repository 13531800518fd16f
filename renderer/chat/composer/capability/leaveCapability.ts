import { openDraft } from '../../../conversation'

/** The next question is a plain one. */
export const leaveCapability = (): void => openDraft().choose('')

import type { FilmOpener } from '../answers'
import { eventBus } from '../shell/eventBus'
import { changeMultiModeModalInfo, type MultiModeModalInfo } from './state'

function watch(film: MultiModeModalInfo): void {
  eventBus.emit('stopAudio') // the film may take a while until it is heard itself
  changeMultiModeModalInfo(film)
}

/** What a click on an answer's film does. */
export const films: FilmOpener = {
  open: (answer) => watch({ type: 'multi_video', modalInfo: answer }),
  openLink: (url) => watch({ type: 'hidream_video', modalInfo: { url } }),
  edit: (answer) => changeMultiModeModalInfo({ type: 'video-edit-modal', modalInfo: answer }),
}

import type { FilmOpener } from '../answers'
import { changeMultiModeModalInfo } from './state'

/** What a click on an answer's film does. */
export const films: FilmOpener = {
  open: (answer) => changeMultiModeModalInfo({ type: 'multi_video', modalInfo: answer }),
  openLink: (url) => changeMultiModeModalInfo({ type: 'hidream_video', modalInfo: { url } }),
  edit: (answer) => changeMultiModeModalInfo({ type: 'video-edit-modal', modalInfo: answer }),
}

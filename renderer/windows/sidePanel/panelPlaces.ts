/** Fills the places of the side panel: a feature joins it with its line in a list here. `places.ts` tells of each. */
import { FilmActions, films } from '../../media'
import { SpokenInput } from '../../speech'
import type { PanelPlaces } from './places'

export const panelPlaces: PanelPlaces = {
  answers: { above: [], instead: [], below: [], actions: [FilmActions], films },
  tools: [SpokenInput],
}

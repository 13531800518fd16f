import type { VmsConfigList } from '../../../shared/service/films'
import { getVmsConfigList } from '../filmsApi'

const MOST_AVATARS = 9

let known: VmsConfigList | undefined

/** The people, voices and pieces of music for films: asked for once. */
export async function loadFilmChoices(): Promise<VmsConfigList> {
  if (known) return known
  const { ava = [], speaker = [], bgm = [] } = (await getVmsConfigList()) ?? {}
  if (!ava.length || !speaker.length || !bgm.length) throw new Error('There is nobody for a film')
  return (known = { ava: ava.slice(0, MOST_AVATARS), speaker, bgm })
}

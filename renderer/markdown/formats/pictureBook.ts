import { configuration } from '../../shell/configuration'
import { getRandomItem } from '../../shell/utilities/random'

/** Of the speech service. */
const NARRATORS = ['zh-story-qiuyue', 'zh-story-anran', 'zh-story-muchen', 'zh-story-xiaotang']
const MUSIC = ['picture-book-1.mp3', 'picture-book-2.mp3']

/** The voice and the background music of a new picture book. */
export function getRandomPictureBookObj(): { vcn: string; bgm: string } {
  return {
    vcn: getRandomItem(NARRATORS) ?? '',
    bgm: `${configuration.serviceOrigin}/media/${getRandomItem(MUSIC) ?? ''}`,
  }
}

/*
 * Answers a request for capture sources with one entry for each display that `screen` lists, each
 * with a thumbnail of that display's bounds scaled down or up to the wanted size.
 */
import type { SourcesOptions } from 'electron'
import { guarded } from '../shellObject'
import { takeScreenPicture } from '../windows/screenPicture'
import { NativeImage } from './nativeImage'
import { screen } from './screen'

/** Whole displays; windows can't be had alone. */
export const desktopCapturer = guarded('desktopCapturer', {
  getSources({ types, thumbnailSize = { width: 150, height: 150 } }: SourcesOptions) {
    if (!types.includes('screen')) return Promise.resolve([])
    return Promise.all(
      screen.getAllDisplays().map(async ({ id, label = '', bounds }) => {
        // The smaller ratio keeps the whole display inside the wanted size: 1920 × 1080 into 150 ×
        // 150 gives min(0.078, 0.139) = 0.078. A wanted side of 0 gives scale 0, and no picture is
        // taken.
        const scale = Math.min(thumbnailSize.width / bounds.width, thumbnailSize.height / bounds.height)
        const thumbnail =
          scale > 0 ? new NativeImage(await takeScreenPicture(bounds, scale)) : NativeImage.createEmpty()
        return {
          id: `screen:${id}:0`,
          name: label,
          display_id: String(id),
          thumbnail,
          appIcon: NativeImage.createEmpty(),
        }
      }),
    )
  },
})

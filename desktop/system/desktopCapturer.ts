import type { SourcesOptions } from 'electron'
import { guarded } from '../shellObject'
import { takeScreenPicture } from '../windows/screenPicture'
import { NativeImage } from './nativeImage'
import { screen } from './screen'

/** The one screen; windows can't be had alone. */
export const desktopCapturer = guarded('desktopCapturer', {
  async getSources({ types, thumbnailSize = { width: 150, height: 150 } }: SourcesOptions) {
    if (!types.includes('screen')) return []
    const { id, label = '', bounds } = screen.getPrimaryDisplay()
    const scale = Math.min(thumbnailSize.width / bounds.width, thumbnailSize.height / bounds.height)
    const thumbnail = scale > 0 ? new NativeImage(await takeScreenPicture(scale)) : NativeImage.createEmpty()
    return [
      { id: `screen:${id}:0`, name: label, display_id: String(id), thumbnail, appIcon: NativeImage.createEmpty() },
    ]
  },
})

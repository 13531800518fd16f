import { Image } from 'antd'
import { loadable } from '../shell/loadable'
import { popups } from '../shell/popups'
import { pictureControlsWith } from '../shell/ui/things/pictureControls'
import { usePictures } from './pictures'
import { savePicture } from './savePicture'

const controls = pictureControlsWith((address) => {
  const { items, index } = usePictures.getState()
  savePicture(address, items[index]?.fileName ?? '').catch((error: Error) => popups.message.error(error.message))
})

/** Shows pictures over the whole page. */
export default function PictureViewer() {
  const { items, index, open } = usePictures()
  const count = items.length
  // antd stops at both ends of its list. With the last picture before the first and the first behind the last, it goes round.
  const before = count > 1 ? 1 : 0
  const ring = count > 1 ? [items.at(-1)!, ...items, items[0]!] : items
  return (
    <Image.PreviewGroup
      items={ring.map(({ url, fileName }) => ({ src: loadable(url), alt: fileName }))}
      preview={{
        ...controls,
        open,
        maxScale: 5,
        current: index + before,
        countRender: () => count > 1 && `${index + 1} / ${count}`,
        onChange: (current) => usePictures.setState({ index: (current - before + count) % count }),
        onOpenChange: (isOpen) => usePictures.setState({ open: isOpen }),
        // without its fading: one that is interrupted by Escape never ends, and the viewer stays over the page
        motionName: '',
      }}
    />
  )
}

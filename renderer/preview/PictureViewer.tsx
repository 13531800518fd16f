import { Image } from 'antd'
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
  return (
    <Image.PreviewGroup
      items={items.map(({ url, fileName }) => ({ src: url, alt: fileName }))}
      preview={{
        ...controls,
        open,
        current: index,
        onChange: (current) => usePictures.setState({ index: current }),
        onOpenChange: (isOpen) => usePictures.setState({ open: isOpen }),
        // without its fading: one that is interrupted by Escape never ends, and the viewer stays over the page
        motionName: '',
      }}
    />
  )
}

import { Image } from 'antd'
import { useEffect, useState } from 'react'
import { onPush, tell } from '../../shell/host'
import { pictureControls } from '../../shell/ui/things/pictureControls'
import css from './Quick.module.css'

/** One picture, in a window of its own. */
export function Quick() {
  const [address, setAddress] = useState('')
  useEffect(() => {
    const end = onPush('image-viewer:image', setAddress)
    tell('image-viewer:ready')
    return end
  }, [])
  return (
    <main className={css.window}>
      <h1 className="visually-hidden">图片查看</h1>
      {address && (
        <Image.PreviewGroup
          items={[address]}
          styles={{ popup: { mask: { background: 'none' } } }} // the window has a ground, with round corners
          preview={{
            ...pictureControls,
            open: true,
            scaleStep: 0.5,
            countRender: () => null,
            onOpenChange: (isOpen) => isOpen || tell('image-viewer:close'),
            motionName: '',
          }}
        />
      )}
    </main>
  )
}

/*
 * Shows the picture whose address the host pushes and asks the host to close the window when the
 * preview wants to close. A hidden image loads the same address just to learn of a failure; then
 * the notice takes the place of the preview.
 */
import { Image } from 'antd'
import { useEffect, useState } from 'react'
import { onPush, tell } from '../../shell/host'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { pictureControls } from '../../shell/ui/things/pictureControls'
import css from './Quick.module.css'

const close = (): void => tell('image-viewer:close')

/** One picture, in a window of its own. */
export function Quick() {
  const [address, setAddress] = useState('')
  const [isBroken, setBroken] = useState(false)
  useEffect(() => {
    const end = onPush('image-viewer:image', setAddress)
    // Said after the listener is in place: a picture pushed earlier would find nobody to receive
    // it.
    tell('image-viewer:ready')
    return end
  }, [])
  return (
    <main className={css.window} data-theme="dark">
      <h1 className="visually-hidden">图片查看</h1>
      {/* the preview below doesn't tell that it shows nothing */}
      {address && !isBroken && <img hidden src={address} alt="" onError={() => setBroken(true)} />}
      {isBroken && <BrokenPicture />}
      {address && !isBroken && (
        <Image.PreviewGroup
          items={[address]}
          styles={{ popup: { mask: { background: 'none' } } }} // the window has a ground, with round corners
          preview={{
            ...pictureControls,
            open: true,
            scaleStep: 0.5,
            countRender: () => null,
            onOpenChange: (isOpen) => isOpen || close(),
            motionName: '',
          }}
        />
      )}
    </main>
  )
}

/**
 * The preview is gone by now, so Escape needs a listener of its own, which lasts as long as the
 * notice.
 */
function BrokenPicture() {
  useEffect(() => {
    const handleKey = ({ key }: KeyboardEvent): void => {
      if (key === 'Escape') close()
    }
    window.addEventListener('keydown', handleKey)
    return () => window.removeEventListener('keydown', handleKey)
  }, [])
  return (
    <StateNotice
      kind="failed"
      title="图片无法加载"
      advice="它可能已经失效，或者网络不通。"
      action={{ label: '关闭', onClick: close }}
    />
  )
}

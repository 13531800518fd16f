import { Image } from 'antd'
import { useEffect, useState } from 'react'
import { onPush, tell } from '../../shell/host'

/** One picture, in a window of its own. */
export function Quick() {
  const [address, setAddress] = useState('')
  useEffect(() => onPush('image-viewer:image', setAddress), [])
  if (!address) return <h1 className="visually-hidden">图片查看</h1>
  return (
    <Image
      src={address}
      alt=""
      hidden
      preview={{
        open: true,
        scaleStep: 0.5,
        onOpenChange: (isOpen) => isOpen || tell('image-viewer:close'),
        motionName: '',
      }}
    />
  )
}

import { useState } from 'react'
import { loadable } from '../../shell/loadable'
import { Icon } from '../../shell/ui/marks/Icon'

/** An address that a picture may come from: on the web, or beside the page. */
function isPictureAddress(icon: string): boolean {
  return icon.trim() !== '' && /^https?:$/.test(URL.parse(icon, 'https://page.invalid')?.protocol ?? '')
}

interface SelectionIconProps {
  icon?: string
  type?: string
  size?: number
}

/** The picture of a skill or connector, or that of its kind. */
export function SelectionIcon({ icon = '', type, size = 16 }: SelectionIconProps) {
  const [broken, setBroken] = useState('')
  if (!isPictureAddress(icon) || broken === icon)
    return <Icon name={type === 'mcp' ? 'connector' : 'skills'} size={size} />
  return <img src={loadable(icon)} alt="" width={size} height={size} onError={() => setBroken(icon)} />
}

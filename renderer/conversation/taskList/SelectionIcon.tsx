import { useState } from 'react'
import { Icon } from '../../shell/ui/Icon'

/** An address that a picture may come from: on the web, or beside the page. */
function isPictureAddress(icon: string): boolean {
  return icon.trim() !== '' && /^https?:$/.test(URL.parse(icon, 'https://page.invalid')?.protocol ?? '')
}

/** The picture of a skill or connector, or that of its kind. */
export function SelectionIcon({ icon = '', type }: { icon?: string; type?: string }) {
  const [broken, setBroken] = useState('')
  if (!isPictureAddress(icon) || broken === icon)
    return <Icon name={type === 'mcp' ? 'connector' : 'skills'} size={16} />
  return <img src={icon} alt="" width={16} height={16} onError={() => setBroken(icon)} />
}

import { useState } from 'react'
import { loadable } from '../../loadable'
import css from './Avatar.module.css'
import defaultAvatar from './defaultAvatar.svg'

interface AvatarProps {
  src?: string | null
  /** Whose picture it is. Empty where the name stands beside it. */
  name: string
  /** People and characters are round, agents are not. */
  kind: 'person' | 'agent'
  size?: number
}

export function Avatar({ src, name, kind, size = 40 }: AvatarProps) {
  const [failed, setFailed] = useState('')
  const shown = src && src !== failed ? loadable(src) : defaultAvatar
  return (
    <img
      className={css.avatar}
      data-kind={kind}
      src={shown}
      alt={name}
      width={size}
      height={size}
      onError={() => src && setFailed(src)}
    />
  )
}

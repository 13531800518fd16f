import { type FocusEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { takeEscape } from '../../shell/ui/floating/takeEscape'
import { fileIcon } from '../../shell/ui/things/fileIcon'
import { fileNote, FileTile, type FileTileState } from '../../shell/ui/things/FileTile'
import { useSource } from '../../shell/ui/things/useSource'
import { extensionOf } from '../../shell/utilities/fileKinds'
import css from './AttachmentChip.module.css'

/** Milliseconds for which the pointer has to rest. */
const CARD_DELAY = 250

interface AttachmentChipProps {
  name: string
  /** Of a picture. */
  imageUrl?: string
  /** On the user's machine. */
  file?: Blob
  mimeType?: string
  /** In words, also with the kind. */
  size?: string
  state?: FileTileState
  disabled?: boolean
  onOpen?: () => void
  onRemove?: () => void
  onRetry?: () => void
  /** The card is about to show: the picture's address may still have to be found. */
  onPrepare?: () => void
}

/** One attached file: its state, a card with its picture, and what can be done with it. */
export function AttachmentChip(props: AttachmentChipProps) {
  const { name, mimeType = '', size, state, disabled, onOpen, onRemove, onRetry, onPrepare } = props
  const card = useCard(onPrepare)
  const isImage = isImageAttachment(name, mimeType)

  const handleClick = (): void => {
    card.close()
    onOpen?.()
  }
  return (
    <span className={css.chip} {...card.handlers}>
      <FileTile
        name={name}
        size={size}
        state={state}
        extension={iconKey(name, isImage)}
        compact
        disabled={disabled}
        hasCard
        onOpen={onOpen && handleClick}
        onRemove={onRemove}
        onRetry={onRetry}
      />
      {card.isOpen && (
        <Card name={name} note={fileNote(state, size)} picture={isImage ? props.imageUrl || props.file : undefined} />
      )}
    </span>
  )
}

/** A hundred chips are there at once: only the one that is looked at has a card. */
function useCard(onPrepare?: () => void) {
  const [isOpen, setOpen] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const open = (delay: number): void => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => {
      onPrepare?.()
      setOpen(true)
    }, delay)
  }
  const close = (): void => {
    clearTimeout(timer.current)
    setOpen(false)
  }
  const handlers = {
    onPointerEnter: () => open(CARD_DELAY),
    onPointerLeave: close,
    onFocus: ({ target }: FocusEvent) => target.matches(':focus-visible') && open(0),
    onBlur: close,
    onKeyDown: (event: KeyboardEvent) => isOpen && takeEscape(event) && close(),
  }
  return { isOpen, close, handlers }
}

function Card({ name, note, picture }: { name: string; note: string; picture?: string | Blob }) {
  const [failed, setFailed] = useState<string | Blob>()
  const isBroken = picture !== undefined && failed === picture
  const card = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    // over everything: the list of files scrolls
    const source = card.current?.parentElement ?? undefined
    card.current?.showPopover({ source })
  }, [])
  return (
    <span ref={card} popover="manual" role="tooltip" className={css.card}>
      {picture && !isBroken && <Picture name={name} source={picture} onError={() => setFailed(picture)} />}
      <span>{name}</span>
      {note && <small>{note}</small>}
      {isBroken && <small>图片暂时无法预览</small>}
    </span>
  )
}

function Picture({ name, source, onError }: { name: string; source: string | Blob; onError: () => void }) {
  const shown = useSource(source)
  return <img ref={shown} alt={`预览 ${name}`} onError={onError} />
}

export const isImageAttachment = (name: string, mimeType = ''): boolean =>
  mimeType.startsWith('image/') || /\.(png|jpe?g|gif|webp|bmp|avif|svg)$/i.test(name)

function iconKey(name: string, isImage: boolean): string {
  const extension = extensionOf(name)
  return isImage && fileIcon(extension) === fileIcon('default') ? 'png' : extension
}

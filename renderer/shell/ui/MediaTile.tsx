import css from './MediaTile.module.css'

interface MediaTileProps {
  /** Of the picture, or of a video's cover. */
  src: string
  name: string
  /** Of a video, like "1:24". */
  length?: string
  onOpen: () => void
}

export const MediaTile = ({ src, name, length, onOpen }: MediaTileProps) => (
  <button type="button" className={css.tile} aria-label={`${length ? '播放' : '打开'}${name}`} onClick={onOpen}>
    <img src={src} alt="" loading="lazy" />
    {length && <small>{length}</small>}
  </button>
)

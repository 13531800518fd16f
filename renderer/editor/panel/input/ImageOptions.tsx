/*
 * Offers ratios and styles for a picture as groups of buttons, filled from dictionaries that a
 * service delivers. The choice isn't kept here: it is read from the tags that the parent passes
 * in, and a click gives the parent a new tag. The pressed button changes only when the parent
 * returns with changed tags.
 */
import { useState } from 'react'
import type { ImageSize, ImageStyle } from '../../../../shared/service/editor'
import { loadable } from '../../../shell/loadable'
import { Icon } from '../../../shell/ui/marks/Icon'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import { useAIEditor } from '../useAIEditor'
import css from './ImageOptions.module.css'
import { toAspectRatio, useImageDicts } from './imageDicts'
import { ratioTag, styleTag } from './QuestionDraft'
import type { TagData } from './TagNode'

interface ImageOptionsProps {
  tags: readonly TagData[]
  /** Only one of both. */
  only?: TagData['type']
  onChoose: (tag: TagData) => void
}

/** How a picture is to be drawn. */
export function ImageOptions({ tags, only, onChoose }: ImageOptionsProps) {
  const { services } = useAIEditor()
  const { dicts, error, refetch } = useImageDicts(services.apiFactory.getImageDictsService())
  // The error is asked about before the missing dictionaries; the other way round, a failed first
  // load would look as if it were still going on, with no way to retry.
  if (error)
    return <StateNotice kind="failed" title={`加载失败: ${error}`} action={{ label: '重试', onClick: refetch }} />
  if (!dicts) return <LoadingRows label="加载配置中..." />
  // Gives the value of the first tag of that type, or undefined if there is none.
  const chosen = (type: TagData['type']): string | undefined => tags.find((tag) => tag.type === type)?.value
  // Each group is left out only when the other one is asked for: with "style" the ratios go, and
  // without a restriction both appear. Sizes are turned into a ratio before the comparison because
  // the tag holds the ratio and not the size.
  return (
    <>
      {only !== 'style' && (
        <Cells
          title="比例"
          entries={dicts.sizes ?? []}
          isChosen={({ size }) => toAspectRatio(size) === chosen('aspect-ratio')}
          onChoose={({ size }) => onChoose(ratioTag(toAspectRatio(size), dicts))}
        />
      )}
      {only !== 'aspect-ratio' && (
        <Cells
          title="风格"
          entries={dicts.styles ?? []}
          isLarge
          isChosen={({ key }) => key === chosen('style')}
          onChoose={({ key }) => onChoose(styleTag(key, dicts))}
        />
      )}
    </>
  )
}

interface CellsProps<T> {
  title: string
  entries: readonly T[]
  isLarge?: boolean
  isChosen: (entry: T) => boolean
  onChoose: (entry: T) => void
}

/**
 * One grid serves both dictionaries, as their entries share an id, a description and an icon. What
 * counts as chosen is left to the caller, since the two are compared by different fields.
 */
function Cells<T extends ImageSize | ImageStyle>({ title, entries, isLarge, isChosen, onChoose }: CellsProps<T>) {
  return (
    <section className={css.section} aria-label={title}>
      <h3>{title}</h3>
      <div>
        {entries.map((entry) => (
          <button
            key={entry.id}
            type="button"
            className={css.cell}
            aria-pressed={isChosen(entry)}
            onClick={() => onChoose(entry)}
          >
            <Symbol {...entry} isLarge={isLarge} />
            <span>{entry.description}</span>
            {isChosen(entry) && <Icon name="check" size={16} />}
          </button>
        ))}
      </div>
    </section>
  )
}

/** Width and height of frames on a grid of 24. */
const FRAMES: Record<string, [number, number]> = {
  '1:1': [16, 16],
  '2:3': [10, 16],
  '4:3': [16, 12],
  '3:4': [12, 16],
  '9:16': [10, 16],
  '16:9': [16, 10],
}

/**
 * Within this module the name hides the built-in Symbol.
 */
function Symbol({ icon, description, isLarge }: { icon?: string; description: string; isLarge?: boolean }) {
  // The flag belongs to one cell, which is kept by the entry's id, so a broken icon isn't tried
  // again until the cell is mounted anew.
  const [hasFailed, setFailed] = useState(false)
  // The description itself is the key: "16:9" gives a frame 16 wide and 10 high. One that isn't in
  // the table gives undefined, and no frame is drawn.
  const frame = FRAMES[description]
  if (icon && !hasFailed)
    return (
      <img className={css.symbol} data-large={isLarge} src={loadable(icon)} alt="" onError={() => setFailed(true)} />
    )
  // Reached when there is no icon or it failed to load. A large cell then shows the first
  // character of its description, a small one the frame.
  return (
    <i className={css.symbol} data-large={isLarge} aria-hidden="true">
      {isLarge ? description.slice(0, 1) : frame && <i style={{ width: frame[0], height: frame[1] }} />}
    </i>
  )
}

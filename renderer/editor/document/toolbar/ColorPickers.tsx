/*
 * Draws two toolbar menus of swatches, one for the text colour and one for the background. Each
 * follows the colour in the textStyle attributes through useEditorValue, shows it on its button
 * and ticks the swatch that matches. A press on a swatch goes through run(), which focuses the
 * text and then sets or unsets the colour.
 */
import type { CSSProperties } from 'react'
import { useEditorValue } from '../useEditorValue'
import type { ToolProps } from './FormatButtons'
import { run } from './run'
import css from './toolbar.module.css'
import { ToolbarMenu } from './ToolbarMenu'

/**
 * The first entry stands for no colour: it calls unsetColor, so its value is never written to the
 * text.
 */
const FONT_COLORS = {
  黑色: '#171717',
  灰色: '#9CA3AF',
  红色: '#EF4444',
  黄色: '#F59E0B',
  绿色: '#10B981',
  蓝色: '#3B82F6',
  紫色: '#8B5CF6',
}
/**
 * Index matters: SHADES names these in the same order, and the first one unsets the background. A
 * colour added here needs its name at the same place there.
 */
const BACKGROUNDS =
  'transparent #F0F1F3 #F9B7B5 #FED8B1 #FFF592 #C2EEBA #C9DAFC #DACAF6 #E1E3E3 #B4B8BB #F35D5B #FE993E #FFE337 #62CC54 #97B8FC #BFA7F6'.split(
    ' ',
  )
const SHADES = [
  '无',
  '浅灰',
  '浅红',
  '浅橙',
  '浅黄',
  '浅绿',
  '浅蓝',
  '浅紫',
  '灰',
  '深灰',
  '红',
  '橙',
  '黄',
  '绿',
  '蓝',
  '紫',
]

/** Shown while the text has none. */
const NONE = '#FEF08A'

/**
 * Gives an empty string for text without the colour, whether the attribute is null or missing.
 */
function styleOf({ editor }: ToolProps, name: 'color' | 'backgroundColor'): string {
  const style = editor.getAttributes('textStyle') as Partial<Record<typeof name, string | null>>
  return style[name] ?? ''
}

/** Colours are compared as the browser writes them. */
function isSameColor(a: string, b: string): boolean {
  // Assigning to a style normalises the notation: '#EF4444' and 'rgb(239, 68, 68)' both read back
  // as the latter.
  const [one, other] = [new Option().style, new Option().style]
  one.color = a
  other.color = b
  // An invalid colour leaves the style empty, and two of those must not count as equal.
  return one.color !== '' && one.color === other.color
}

export function FontColorPicker(props: ToolProps) {
  const { editor, buttonSize } = props
  // Without a colour isActive is passed as undefined, not false, so that ToolbarMenu falls back to
  // showing whether it is open.
  const color = useEditorValue(editor, () => styleOf(props, 'color'))
  return (
    <ToolbarMenu
      title="字体颜色"
      buttonSize={buttonSize}
      isActive={color !== '' || undefined}
      sign={<b className={css.letter} style={{ '--color': color || NONE } as CSSProperties} />}
    >
      <div className={css.swatches}>
        {Object.entries(FONT_COLORS).map(([name, value], index) => (
          <button
            key={name}
            type="button"
            role="menuitemradio"
            aria-checked={color ? isSameColor(color, value) : index === 0}
            aria-label={name}
            title={name}
            className={css.fontSwatch}
            style={index > 0 ? { color: value } : undefined}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => run(editor, (chain) => (index === 0 ? chain.unsetColor() : chain.setColor(value)))}
          >
            A
          </button>
        ))}
      </div>
    </ToolbarMenu>
  )
}

export function BackgroundColorPicker(props: ToolProps) {
  const { editor, buttonSize } = props
  const color = useEditorValue(editor, () => styleOf(props, 'backgroundColor'))
  return (
    <ToolbarMenu
      title="背景颜色"
      buttonSize={buttonSize}
      isActive={color !== '' || undefined}
      sign={<b className={css.disc} style={{ '--color': color || NONE } as CSSProperties} />}
    >
      <div className={css.swatches}>
        {BACKGROUNDS.map((value, index) => (
          <button
            key={value}
            type="button"
            role="menuitemradio"
            aria-checked={color ? isSameColor(color, value) : index === 0}
            aria-label={SHADES[index]}
            title={SHADES[index]}
            className={css.shade}
            style={{ background: index > 0 ? value : undefined }}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() =>
              run(editor, (chain) => (index === 0 ? chain.unsetBackgroundColor() : chain.setBackgroundColor(value)))
            }
          />
        ))}
      </div>
    </ToolbarMenu>
  )
}

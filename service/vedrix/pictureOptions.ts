/*
 * Lists the sizes and styles that the editor offers for pictures, each with an icon where there is
 * one. Ids are the places in the two tables, counted from 1, so an entry put in the middle changes
 * the ids behind it.
 */
import type { ImageDicts } from '../../shared/service/editor'
import type { Call } from '../http/Call'

const SIZES = { '16:9': '1280x720', '9:16': '720x1280', '1:1': '1024x1024', '2:3': '832x1248', '4:3': '1152x864' }

const STYLES = {
  写实: 'realistic',
  水彩: 'watercolour',
  油画: 'oil',
  素描: 'sketch',
  水墨: 'ink',
  剪纸: 'papercut',
  像素: 'pixel',
  动画: 'animation',
  黏土: 'clay',
  版画: 'print',
  // without a picture, and with one that is missing
  极简: 'minimal',
  霓虹: 'neon',
}

const shape = (size: string): string => {
  // One unit of the 20 by 20 icon stands for 80 pixels: "1280x720" becomes a frame of 16 by 9,
  // which starts at 2 and 5.5 to be centred.
  const [width = 1, height = 1] = size.split('x').map((side) => Number(side) / 80)
  const place = `x="${10 - width / 2}" y="${10 - height / 2}" width="${width}" height="${height}"`
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 20"><rect ${place} rx="1.5" fill="none" stroke="#808080" stroke-width="1.5"/></svg>`
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`
}

export function pictureOptions(call: Call): ImageDicts {
  const type = call.text('type')
  const sizes = Object.entries(SIZES).map(([description, size], index) => ({
    id: index + 1,
    size,
    description,
    ...(description !== '4:3' && { icon: shape(size) }),
  }))
  const styles = Object.entries(STYLES).map(([description, key], index) => ({
    id: index + 1,
    key,
    description,
    ...(key !== 'minimal' && {
      icon: key === 'neon' ? `${call.origin}/files/missing.png` : `${call.origin}/pictures/scene-${key}.svg`,
    }),
  }))
  // Asking for "size" or "style" leaves the other list out; any other type, an empty one too,
  // brings both.
  return {
    ...(type !== 'style' && { sizes, defaultSize: SIZES['16:9'] }),
    ...(type !== 'size' && { styles, defaultStyle: 'realistic' }),
  }
}

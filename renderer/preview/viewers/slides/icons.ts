/** A drawing that is itself a picture can't load others. Small ones are written into it. */
import type { Fill } from '../office/fills'
import type { OfficePackage } from '../office/openPackage'
import { SVG } from '../office/parts'
import type { Shape } from './readSlide'

/** Pixels of the slide. The words in place of a missing picture don't fit into less either. */
const LARGEST = 60

/** Whether the picture is small where it shows, with what is cut off. */
export function isIcon({ fill, place }: Shape): boolean {
  if (fill?.kind !== 'picture' || fill.isTiled) return false
  const { left, top, right, bottom } = fill.crop
  return place.width < LARGEST * (1 - left - right) && place.height < LARGEST * (1 - top - bottom)
}

/** The picture itself as an address, no finer than it can show. @param side in pixels of the screen */
async function writePicture(address: string, side: number): Promise<string> {
  const file = await (await fetch(address)).blob()
  let picture: CanvasImageSource
  if (file.type === SVG) {
    picture = Object.assign(new Image(), { src: address })
    await picture.decode()
  } else {
    // of a large photo the browser makes a small one beside the page
    picture = await createImageBitmap(file, { resizeWidth: side, resizeHeight: side })
  }
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = side
  canvas.getContext('2d')!.drawImage(picture, 0, 0, side, side)
  return canvas.toDataURL()
}

/** Answers what writes the icons of shapes into these. @param scale how large the pixels of the slide are shown */
export function iconWriter(
  pictureAt: OfficePackage['pictureAt'],
  scale: number,
): (shapes: readonly Shape[]) => Promise<Shape[]> {
  const known = new Map<string, Promise<Partial<Fill>>>()
  const load = async (path: string): Promise<Partial<Fill>> => {
    const address = path && (await pictureAt(path))
    if (!address) return { kind: 'color', color: '#80808026' }
    return { path: await writePicture(address, Math.ceil(LARGEST * scale)) }
  }
  const write = async (shape: Shape): Promise<Shape> => {
    const { fill, shapes } = shape
    if (shapes) return { ...shape, shapes: await Promise.all(shapes.map(write)) }
    if (fill?.kind !== 'picture') return shape
    const loading =
      known.get(fill.path) ??
      load(fill.path).catch((error: unknown): Partial<Fill> => {
        console.warn('A picture of the file could not be read:', error)
        return { kind: 'none' }
      })
    known.set(fill.path, loading)
    return { ...shape, fill: { ...fill, ...(await loading) } as Fill }
  }
  return (shapes) => Promise.all(shapes.map(write))
}

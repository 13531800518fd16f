import { nativeImage, type NativeImage } from 'electron'
import icon from '../assets/icon.png'
import menuBarIcon from '../assets/menuBarTemplate@2x.png'

export const getApplicationIcon = (): NativeImage => nativeImage.createFromDataURL(icon)

/** macOS draws it in the colour of its menu bar. */
export function getMenuBarIcon(): NativeImage {
  const image = nativeImage.createEmpty()
  image.addRepresentation({ scaleFactor: 2, dataURL: menuBarIcon })
  image.setTemplateImage(true)
  return image
}

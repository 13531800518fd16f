/**
 * A page that an answer is about may tell the model to show a picture whose address carries what was said before. So
 * nothing loads there from other hosts than the service's until the user presses it.
 */
import { isOnHost } from '../../../shared/config/hosts'
import { configuration } from '../../shell/configuration'

const serviceHosts = [configuration.serviceOrigin, configuration.editorOrigin, ...Object.values(configuration.sites)]
  .filter((address) => URL.canParse(address))
  .map((address) => new URL(address).host)
  .concat(configuration.webHosts)

/** What the user has asked for stays when the text around it is drawn again. */
const released = new Set<string>()

const isForeign = (address: string | null): address is string =>
  address !== null &&
  URL.canParse(address) &&
  /^https?:/i.test(address.trim()) &&
  !released.has(address) &&
  !isOnHost(address, serviceHosts)

export function holdForeignMedia(content: DocumentFragment): void {
  for (const picture of content.querySelectorAll('img')) {
    picture.removeAttribute('srcset')
    const address = picture.getAttribute('src')
    if (isForeign(address)) picture.replaceWith(createPlaceholder(address, picture.alt))
  }
  // these load when they are played
  for (const media of content.querySelectorAll<HTMLMediaElement>('audio, video')) {
    media.preload = 'none'
    for (const name of ['autoplay', 'poster']) media.removeAttribute(name)
  }
}

function createPlaceholder(address: string, label: string): HTMLElement {
  const text = `显示 ${new URL(address).host} 的图片${label && `：${label}`}`
  return Object.assign(createPlace(address, text), { title: address })
}

function createPlace(address: string, text: string): HTMLElement {
  const place = document.createElement('span')
  place.className = 'held-picture'
  place.role = 'button'
  place.tabIndex = 0
  place.dataset.address = address
  place.textContent = text
  return place
}

/** What stood where a picture didn't load. */
const failed = new WeakMap<HTMLElement, HTMLImageElement>()

/** In the place of a picture that didn't load: pressed, it is tried again. */
export function offerPictureAgain(picture: HTMLImageElement): void {
  const place = createPlace(picture.src, '图片没能打开，点击重试')
  failed.set(place, picture)
  picture.replaceWith(place)
}

export function releasePicture(place: HTMLElement): void {
  const address = place.dataset.address ?? ''
  released.add(address)
  const picture = (failed.get(place)?.cloneNode() as HTMLImageElement | undefined) ?? new Image()
  place.replaceWith(Object.assign(picture, { src: address }))
}

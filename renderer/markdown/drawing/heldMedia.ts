/**
 * A page that an answer is about may tell the model to show a picture whose address carries what was said before. So
 * nothing loads there from other hosts than the service's until the user presses it.
 */
import { isOnHost } from '../../../shared/config/hosts'
import { configuration } from '../../shell/configuration'
import { isWebAddress } from '../../shell/openLink'

const serviceHosts = [configuration.serviceOrigin, configuration.editorOrigin, ...Object.values(configuration.sites)]
  .filter((address) => URL.canParse(address))
  .map((address) => new URL(address).host)
  .concat(configuration.webHosts)

/** What the user has asked for stays when the text around it is drawn again. */
const released = new Set<string>()

/**
 * The pictures that the user has put into documents or has asked for there, an address a line. The list is kept on this
 * computer and not in the document, where a model's text could write the same mark.
 */
const ADMITTED = 'admitted-pictures'
/** In characters. The oldest addresses go, and their pictures need a press again. */
const MOST_ADMITTED = 200_000

const readAdmitted = (): string => localStorage.getItem(ADMITTED) ?? ''
const lineOf = (address: string): string => `\n${new URL(address).href}\n`

export const isHeldBack = (address: string | null | undefined): address is string =>
  typeof address === 'string' &&
  isWebAddress(address) &&
  !released.has(address) &&
  !isOnHost(address, serviceHosts) &&
  !readAdmitted().includes(lineOf(address))

/** Exactly these addresses are shown from now on, also after a restart. */
export function admitPictures(addresses: readonly (string | null | undefined)[]): void {
  const held = addresses.filter(isHeldBack)
  if (held.length === 0) return
  for (const address of held) released.add(address)
  try {
    localStorage.setItem(ADMITTED, (readAdmitted() + held.map(lineOf).join('')).slice(-MOST_ADMITTED))
  } catch (error) {
    console.warn('After a restart these pictures will need a press again', error)
  }
}

export function holdForeignMedia(content: DocumentFragment): void {
  for (const picture of content.querySelectorAll('img')) {
    picture.removeAttribute('srcset')
    const address = picture.getAttribute('src')
    if (isHeldBack(address)) picture.replaceWith(createPlaceholder(address, picture.alt))
  }
  // these load when they are played
  for (const media of content.querySelectorAll<HTMLMediaElement>('audio, video')) {
    media.preload = 'none'
    for (const name of ['autoplay', 'poster']) media.removeAttribute(name)
  }
}

/** What stands in the place of a picture that is held back. */
export const placeholderText = (address: string, label = ''): string =>
  `显示 ${new URL(address).host} 的图片${label && `：${label}`}`

export const createPlaceholder = (address: string, label: string): HTMLElement =>
  Object.assign(createPlace(address, placeholderText(address, label)), { title: address })

function createPlace(address: string, text: string): HTMLElement {
  const place = document.createElement('span')
  place.className = 'held-picture'
  place.role = 'button'
  place.tabIndex = 0
  place.dataset.address = address
  place.textContent = text
  return place
}

/** What has taken the place of a node after its answer was drawn. */
const successors = new WeakMap<ChildNode, ChildNode>()

function replace(old: ChildNode, next: ChildNode): void {
  successors.set(old, next)
  old.replaceWith(next)
}

/** What stands now where this node was drawn. */
export function nodeNow(node: ChildNode): ChildNode {
  const next = successors.get(node)
  return next ? nodeNow(next) : node
}

/** What stood where a picture didn't load. */
const failed = new WeakMap<HTMLElement, HTMLImageElement>()

/** In the place of a picture that didn't load: pressed, it is tried again. */
export function offerPictureAgain(picture: HTMLImageElement): void {
  const place = createPlace(picture.src, '图片没能打开，点击重试')
  failed.set(place, picture)
  replace(picture, place)
}

export function releasePicture(place: HTMLElement): void {
  const address = place.dataset.address ?? ''
  released.add(address)
  const picture = (failed.get(place)?.cloneNode() as HTMLImageElement | undefined) ?? new Image()
  replace(place, Object.assign(picture, { src: address }))
}

import { create } from 'zustand'

export interface PictureItem {
  fileName: string
  url: string
}

interface ShownPictures {
  items: readonly PictureItem[]
  index: number
  open: boolean
}

/** The pictures that lie over the whole page, one at a time. */
export const usePictures = create<ShownPictures>()(() => ({ items: [], index: 0, open: false }))

export const showPictures = (items: readonly PictureItem[], index = 0): void =>
  usePictures.setState({ items, index, open: true })

/** For pages that show pictures elsewhere than over themselves. The returned function ends it. */
export const onPicture = (show: (picture: PictureItem) => void): (() => void) =>
  usePictures.subscribe(({ items, index, open }) => {
    const picture = open && items[index]
    if (picture) show(picture)
  })

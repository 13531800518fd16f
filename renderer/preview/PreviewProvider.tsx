import { useEffect, type ReactNode } from 'react'
import { closePreviewsOf, type PreviewPlace, useIsPreviewPlace } from './controller'
import { PictureLayer } from './PictureLayer'

interface PreviewProviderProps {
  conversation: string | number
  place: PreviewPlace
  children: ReactNode
}

/** Ties the open previews to a conversation: they close when it changes and when its screen goes away. */
export function PreviewProvider({ conversation, place, children }: PreviewProviderProps) {
  const isForward = useIsPreviewPlace(place)
  useEffect(() => () => closePreviewsOf(place), [conversation, place])
  return (
    <>
      {children}
      {isForward && <PictureLayer />}
    </>
  )
}

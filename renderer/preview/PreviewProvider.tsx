import { lazy, Suspense, useEffect, type ReactNode } from 'react'
import { closePreviewsOf, type PreviewPlace, useIsPreviewPlace } from './controller'
import { usePictures } from './pictures'

const PictureViewer = lazy(() => import('./PictureViewer'))

interface PreviewProviderProps {
  conversation: string | number
  place: PreviewPlace
  children: ReactNode
}

/** Ties the open previews to a conversation: they close when it changes and when its screen goes away. */
export function PreviewProvider({ conversation, place, children }: PreviewProviderProps) {
  const hasPictures = usePictures(({ items }) => items.length > 0)
  const isForward = useIsPreviewPlace(place)
  useEffect(() => () => closePreviewsOf(place), [conversation, place])
  return (
    <>
      {children}
      {hasPictures && isForward && (
        <Suspense>
          <PictureViewer />
        </Suspense>
      )}
    </>
  )
}

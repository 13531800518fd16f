import { lazy, Suspense, useEffect, type ReactNode } from 'react'
import { closeAllPreviews } from './controller'
import { usePictures } from './pictures'

const PictureViewer = lazy(() => import('./PictureViewer'))

/** Ties the open previews to a conversation: they close when it changes and when its screen goes away. */
export function PreviewProvider({ conversation, children }: { conversation: string | number; children: ReactNode }) {
  const hasPictures = usePictures(({ items }) => items.length > 0)
  useEffect(() => closeAllPreviews, [conversation])
  return (
    <>
      {children}
      {hasPictures && (
        <Suspense>
          <PictureViewer />
        </Suspense>
      )}
    </>
  )
}

import { lazy, Suspense } from 'react'
import { usePictures } from './pictures'

const PictureViewer = lazy(() => import('./PictureViewer'))

/** Once on a page: where its pictures open. */
export function PictureLayer() {
  const hasPictures = usePictures(({ items }) => items.length > 0)
  return (
    hasPictures && (
      <Suspense>
        <PictureViewer />
      </Suspense>
    )
  )
}

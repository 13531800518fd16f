import { memo, useMemo } from 'react'
import { collectDoneArtifacts, type Fields } from '../../conversation'
import { ArtifactGallery } from './gallery/ArtifactGallery'

interface ToolArtifactListProps {
  /** What the service said at the end of the answer. */
  donePayload: Fields | null
  chatId?: string | number | null
}

/** The files of a finished answer. */
export const ToolArtifactList = memo(function ToolArtifactList({ donePayload, chatId }: ToolArtifactListProps) {
  const artifacts = useMemo(
    () => collectDoneArtifacts(donePayload).map((artifact) => ({ chatId, ...artifact })),
    [donePayload, chatId],
  )
  return <ArtifactGallery artifacts={artifacts} />
})

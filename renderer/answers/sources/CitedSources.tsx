import { useAtom } from 'jotai'
import { lazy, Suspense, useEffect } from 'react'
import { firstText } from '../../conversation'
import { AnchoredPanel } from '../../shell/ui/floating/AnchoredPanel'
import { followSounds, silence } from '../media/oneSound'
import { citedMemoryAtom, showSource, sourceInfoAtom } from './state'
import { useFootnoteClick } from './useFootnoteClick'

const ReferenceSourceModal = lazy(async () => ({
  default: (await import('./ReferenceSourceModal')).ReferenceSourceModal,
}))

interface CitedSourcesProps {
  /** Another one closes all that is open, and ends its sounds. */
  conversation: string | number
  /** Files can be shown beside the conversation. */
  hasPreview?: boolean
}

/** Once on every page that shows answers: what their reference marks open, and one sound at a time. */
export function CitedSources({ conversation, hasPreview = false }: CitedSourcesProps) {
  const [source, setSource] = useAtom(sourceInfoAtom)
  const [cited, setCited] = useAtom(citedMemoryAtom)
  useFootnoteClick(hasPreview)
  useEffect(followSounds, [])
  useEffect(
    () => () => {
      silence()
      setSource(null)
      setCited(null)
    },
    [conversation, setSource, setCited],
  )
  return (
    <>
      {source && (
        <Suspense>
          <ReferenceSourceModal
            sourceInfo={source}
            onRetry={() => void showSource(source)}
            onClose={() => setSource(null)}
          />
        </Suspense>
      )}
      {cited && (
        <AnchoredPanel label="引用的记忆" anchor={cited.mark} onClose={() => setCited(null)}>
          {firstText(cited.memory.text, cited.memory.content, cited.memory.title)}
        </AnchoredPanel>
      )}
    </>
  )
}

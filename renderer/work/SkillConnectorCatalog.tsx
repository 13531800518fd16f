/*
 * Loads the catalog's list on demand and passes its props through, drawing nothing until the code
 * is there.
 */
import { lazy, Suspense, useEffect, useEffectEvent } from 'react'
import { onConversationChange } from '../conversationList'
import type { Capability, CatalogOptions } from './capability'

/**
 * `lazy` wants a default export, so the named one is wrapped.
 */
const CapabilityList = lazy(async () => ({ default: (await import('./catalog/CapabilityList')).CapabilityList }))

interface SkillConnectorCatalogProps extends CatalogOptions {
  onClose: () => void
  onUse: (capability: Capability) => void
}

/** The skills and connectors that a task can use. */
export function SkillConnectorCatalog({ initialTab, onClose, onUse }: SkillConnectorCatalogProps) {
  // Lets the single subscription below call the newest `onClose`. Conversation changes without
  // `newSession` leave the catalog open.
  const close = useEffectEvent(() => onClose())
  useEffect(() => onConversationChange(({ newSession }) => newSession && close()), [])
  return (
    <Suspense>
      <CapabilityList initialTab={initialTab} onClose={onClose} onUse={onUse} />
    </Suspense>
  )
}

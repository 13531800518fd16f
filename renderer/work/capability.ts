/** A skill or connector that the user picks in the catalog for the next task. */
export interface Capability {
  kind: 'skill' | 'mcp'
  key: string
  title: string
  icon: string
}

/** Handed to the work-mode page; each pick has an `id` of its own, in ms, so that the same one can be picked again. */
export interface IncomingCapability extends Capability {
  id: number
}

export type CatalogTab = 'skill' | 'mcp'
export interface CatalogOptions {
  initialTab: CatalogTab
  entry: 'sidebar' | 'work_input'
}

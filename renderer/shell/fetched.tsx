import { lazy, useState, type ComponentType } from 'react'

/**
 * A component whose module is fetched when it is first shown, or before by `load`. One that is there already shows at
 * once: React would hold it back for 300 ms otherwise, so that placeholders don't flicker.
 */
export function fetched<Props extends object>(fetch: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined
  const load = async (): Promise<{ default: ComponentType<Props> }> => ({ default: (loaded = await fetch()) })
  const Awaited = lazy(load)
  function Fetched(props: Props) {
    const [Shown] = useState<ComponentType<Props>>(() => loaded ?? (Awaited as ComponentType<Props>))
    return <Shown {...props} />
  }
  return { Fetched, load }
}

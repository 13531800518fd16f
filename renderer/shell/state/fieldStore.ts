import type { SetStateAction } from 'react'
import { create, type StoreApi, type UseBoundStore } from 'zustand'

type FieldState<Name extends string, Value> = { [K in Name]: Value } & {
  [K in `set${Capitalize<Name>}`]: (update: SetStateAction<Value>) => void
}

/** A store of one field and its setter: "title" gives `title` and `setTitle`, which takes a value or a function. */
export function fieldStore<Name extends string, Value>(
  name: Name,
  initial: Value,
): UseBoundStore<StoreApi<FieldState<Name, Value>>> {
  const setter = `set${name.charAt(0).toUpperCase()}${name.slice(1)}`
  return create<FieldState<Name, Value>>()(
    (set) =>
      ({
        [name]: initial,
        [setter]: (update: SetStateAction<Value>) =>
          set(
            (state) =>
              ({
                [name]: typeof update === 'function' ? (update as (old: Value) => Value)(state[name]) : update,
              }) as Partial<FieldState<Name, Value>>,
          ),
      }) as FieldState<Name, Value>,
  )
}

import { type Ref, type RefObject, useImperativeHandle } from 'react'

interface AtProps {
  element: RefObject<HTMLElement | null>
  ref?: Ref<HTMLElement | null>
}

/**
 * The child of an antd popup that opens at an element which stands elsewhere. Such a popup can be made when it first
 * opens (`OnceOpen`); one around its button has to be there with it, and holds up the first drawing of the page.
 */
export function At({ element, ref }: AtProps): null {
  useImperativeHandle<HTMLElement | null, HTMLElement | null>(ref, () => element.current, [element])
  return null
}

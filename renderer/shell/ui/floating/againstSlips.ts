import type { ModalProps } from 'antd'

/**
 * Properties for a `Modal`. While it holds something that the user has written, only its buttons close it: Escape and
 * a click beside it don't.
 */
export const againstSlips = (holdsWork: boolean): Pick<ModalProps, 'keyboard' | 'mask'> => ({
  keyboard: !holdsWork,
  mask: { closable: !holdsWork },
})

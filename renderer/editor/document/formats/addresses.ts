import { isWebAddress } from '../../../shell/openLink'

/** Addresses that a link may have. Any other leads nowhere, or to something on this computer. */
export const isLinkAddress = (address: string): boolean => /^(?:https?:|mailto:|tel:|www\.)/i.test(address.trim())

/** Addresses of the web and pictures written into the text. Others name a file of this computer, or another page's memory. */
export const isPictureAddress = (address: string): boolean => /^data:image\//i.test(address) || isWebAddress(address)

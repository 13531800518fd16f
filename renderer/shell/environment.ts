import { configuration } from './configuration'
import { persistedLocale } from './texts/locale'

/** The neighbouring sites of the service. */
export const config = configuration.sites

/** The product's own web origin, for links that users share. */
export const curProdHost = configuration.productSites[persistedLocale]

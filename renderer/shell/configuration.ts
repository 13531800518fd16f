import { development, type PageConfiguration } from '../../shared/config/configuration'

/** Given by the host; without one (tests, a plain browser) the development set on its usual port. */
export const configuration: PageConfiguration =
  globalThis.window?.desktopConfiguration ?? development('http://127.0.0.1:8787').pages

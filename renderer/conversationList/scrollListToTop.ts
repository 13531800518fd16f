/**
 * Scrolls the list container to its top; without that element nothing happens.
 */
export const scrollListToTop = (): void => document.getElementById('list-container')?.scrollTo({ top: 0 })

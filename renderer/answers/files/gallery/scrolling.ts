/**
 * Smooth, unless the system asks for reduced motion; checked at each call.
 */
export const scrolling = (): ScrollBehavior =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches ? 'auto' : 'smooth'

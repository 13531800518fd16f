/**
 * For every frame that shows somebody else's page: it gets the keyboard by a press in it or by Tab, never by itself, or it
 * would read what is typed beside it. The host switches on that the browser heeds this.
 */
export const foreignFrame = { allow: "focus-without-user-activation 'none'" } as const

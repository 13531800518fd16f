import { createContext } from 'react'

/**
 * Whether pictures of other hosts than the service's wait for a press. They do wherever nobody knows that the assistant has
 * read no web page.
 */
export const MediaOnPress = createContext(true)

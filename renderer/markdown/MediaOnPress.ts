import { createContext } from 'react'

/** Whether pictures of other hosts than the service's wait for a press: answers about web pages need it. */
export const MediaOnPress = createContext(false)

/** What the journeys find in their pages. */
import * as samples from '../demo/samples'
import { enterBare } from '../../service/media/bareClient'

const pageTools = { ...samples, enterBare }

declare global {
  var tools: typeof pageTools
}

globalThis.tools = pageTools

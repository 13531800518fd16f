/** Bundled into a function that the host calls with a value of a page, to get it as text. */
import { pack } from './values'

declare const exchange: { value: unknown; text?: string }
exchange.text = pack(exchange.value)

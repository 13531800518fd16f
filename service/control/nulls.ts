/** Many real services write null where they have nothing. With this switch on, the local one does so, too. */
import { readDeclaredShapes, type Shape } from './declaredShapes'

/** Only there while the switch is on. */
let shapes: Map<string, Shape> | undefined

export async function setNulls(isOn: boolean): Promise<void> {
  shapes = isOn ? await readDeclaredShapes() : undefined
}

/**
 * While the switch is on, a copy with null in every optional field that is missing or empty.
 * @param declaration the path of an endpoint for its answer, or the name of a type in `shared/service/`
 */
export const withNulls = (declaration: string, value: unknown): unknown => fill(value, shapes?.get(declaration))

const isEmpty = (value: unknown): boolean =>
  value === undefined || value === '' || (Array.isArray(value) && value.length === 0)

function fill(value: unknown, shape: Shape | undefined): unknown {
  if (!shape || !(value instanceof Object)) return value
  if (Array.isArray(value)) return value.map((entry) => fill(entry, shape.entries))
  const record = Object.fromEntries(Object.entries(value).map(([name, entry]) => [name, fill(entry, shape.entries)]))
  for (const { name, isOptional, shape: inner } of shape.fields)
    record[name] = isOptional && isEmpty(record[name]) ? null : fill(record[name], inner)
  return record
}

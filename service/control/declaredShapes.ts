/**
 * Asks the compiler what the declarations in `shared/service/` and those of the media server call optional. It reads their
 * source, so no second list exists that could fall behind.
 */
import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import type * as Compiler from 'typescript/sync'
import type { Endpoint } from '../../shared/service/endpoint'

/** What a record or a list holds. A plain value has neither fields nor entries. */
export interface Shape {
  fields: { name: string; isOptional: boolean; shape: Shape }[]
  /** Of a list, or of a record whose keys aren't declared. */
  entries?: Shape
}

/** Named by a variable, the compiler stays out of the service's bundle. */
const COMPILER = 'typescript/sync'

/** The shape of each exported type by its name, and of each endpoint's answer by its path. */
export async function readDeclaredShapes(): Promise<Map<string, Shape>> {
  // the service runs as dist/service/index.cjs
  const folder = join(__dirname, '../../shared/service')
  const files = readdirSync(folder).filter((name) => name.endsWith('.ts'))
  const { API, SymbolFlags } = (await import(/* @vite-ignore */ COMPILER)) as typeof Compiler
  const api = new API({ cwd: folder })
  try {
    const media = join(folder, '../../rtc/types/protocol.ts')
    const roots = [...files.map((name) => join(folder, name)), media]
    const { checker } = api.createProgram(roots, { strict: true, types: [] }).getProject()
    const shapeOf = shapeReader(checker, SymbolFlags.Optional)
    const typeAt = (type: Compiler.Type | undefined, name: string) =>
      type && checker.getTypeOfPropertyOfType(checker.getNonNullableType(type), name)

    const shapes = new Map<string, Shape>()
    const addAnswers = (value: object, type: Compiler.Type | undefined): void => {
      const answer = isEndpoint(value) && typeAt(typeAt(type, 'traffic'), 'answer')
      if (answer) shapes.set(value.path, shapeOf(answer))
      for (const [name, member] of Object.entries(value)) if (isEndpoint(member)) addAnswers(member, typeAt(type, name))
    }
    for (const file of roots) {
      const values = (await (file === media
        ? import('../../rtc/types/protocol')
        : import(`../../shared/service/${basename(file, '.ts')}.ts`))) as Record<string, unknown>
      for (const symbol of checker.getExportsOfModule(checker.getSymbolOfSourceFile(file)!)) {
        const value = values[symbol.name]
        if (value instanceof Object) addAnswers(value, checker.getTypeOfSymbol(symbol))
        else shapes.set(symbol.name, shapeOf(checker.getDeclaredTypeOfSymbol(symbol)))
      }
    }
    return shapes
  } finally {
    api.close()
  }
}

const isEndpoint = (value: unknown): value is Endpoint => value instanceof Object && 'encoding' in value

function shapeReader(checker: Compiler.Checker, optionalFlag: Compiler.SymbolFlags) {
  /** Some types hold themselves. */
  const known = new Map<number, Shape>()
  return function shapeOf(type: Compiler.Type): Shape {
    if (known.has(type.id)) return known.get(type.id)!
    const shape: Shape = { fields: [] }
    known.set(type.id, shape)
    for (const member of type.isUnionType() ? type.getTypes() : [type]) {
      if (!member.isObjectType() && !member.isIntersectionType()) continue
      const [index] = checker.getIndexInfosOfType(member)
      if (index) shape.entries = shapeOf(index.valueType)
      for (const field of checker.isArrayLikeType(member) ? [] : checker.getPropertiesOfType(member)) {
        const isOptional = (field.flags & optionalFlag) !== 0
        shape.fields.push({ name: field.name, isOptional, shape: shapeOf(checker.getTypeOfSymbol(field)) })
      }
    }
    return shape
  }
}

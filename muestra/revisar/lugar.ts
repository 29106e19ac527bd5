// Where in the program something was written, so that a complaint can point at the line.

const LUGAR = Symbol('lugar')

/** Remembers who asks for it now. Copies of the record remember, too; files of the pack never show it. */
export const marcar = <T extends object>(o: T): T => Object.assign(o, { [LUGAR]: new Error() })

const ESTE = 'muestra/revisar/lugar.ts'
const EN_ETAPA = /^muestra\/escenarios\/[^/]+\//
const MARCO = /(muestra\/[^():?]+\.ts)[^():]*:(\d+)/

/** The places of the sample game that were at work, the innermost first. */
const lineasDe = (e: Error): string[] =>
  (e.stack ?? '')
    .replaceAll('\\', '/')
    .split('\n')
    .flatMap(m => {
      const [, archivo, linea] = MARCO.exec(m) ?? []
      return archivo && linea && archivo !== ESTE ? [`${archivo}:${linea}`] : []
    })

/** Of those the stage's own, if one is among them. */
const lineaDe = (lineas: readonly string[]) => lineas.find(l => EN_ETAPA.test(l)) ?? lineas[0]

/** Who used the word that wrote it down. */
export function lugarDe(o: object): string | undefined {
  if (!(LUGAR in o) || !(o[LUGAR] instanceof Error)) return undefined
  const lineas = lineasDe(o[LUGAR])
  const palabra = lineas[0]?.replace(/\d+$/, '') ?? ''
  return lineaDe(lineas.filter(l => !l.startsWith(palabra)))
}

/** Complaints that tell everything themselves, a line for each. */
export class Faltas extends Error {
  constructor(lineas: Iterable<string>) {
    super([...lineas].join('\n'))
  }
}

/** Why the pack can't be built, for whoever builds it: first of all where. */
export function explicar(e: unknown): string {
  if (!(e instanceof Error)) return String(e)
  if (e instanceof Faltas) return e.message
  const lineas = lineasDe(e)
  const cual = lineaDe(lineas)
  if (!cual) return e.stack ?? e.message
  return [`${cual}: ${e.message}`, ...lineas.filter(l => l !== cual).map(l => `  by way of ${l}`)].join('\n')
}

// The loose numbers of a `chara` statement. The level record doesn't keep what stands before the options, so
// kinds that need it look their statement up in the stage's script.
import { traerArchivo } from '../comun/archivo'
import { esNumero, esRegistro } from '../comun/leer'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'

interface Entrada {
  numeros: number[]
  /** First value of its option `-I`. */
  I: unknown
  usada: boolean
}
type Indice = Map<string, Entrada[]>

/** Deeper than any script nests. */
const HONDO = 60

const valorDe = (x: unknown): unknown => (esRegistro(x) && 'id' in x ? x.id : x)

/** All `chara` statements of a script, in the order in which it says them. */
export function indexar(doc: unknown): Indice {
  const indice: Indice = new Map()
  const andar = (x: unknown, nivel: number): void => {
    if (typeof x !== 'object' || x === null || nivel > HONDO) return
    if (esRegistro(x) && x.cmd === 'chara' && typeof x.tipo === 'string' && Array.isArray(x.args)) {
      const [, nombre, ...resto]: unknown[] = x.args
      const op = resto.find(v => esRegistro(v) && v.opt === 'I')
      const I = esRegistro(op) && Array.isArray(op.v) ? valorDe(op.v[0]) : undefined
      const clave = `${x.tipo}:${valorDe(nombre)}`
      const hay = indice.get(clave) ?? []
      hay.push({ numeros: resto.filter(v => esNumero(v)), I, usada: false })
      indice.set(clave, hay)
    }
    for (const v of Object.values(x)) andar(v, nivel + 1)
  }
  andar(doc, 0)
  return indice
}

/** The index of the stage that runs. */
export class Sueltos {
  private st: string | null = null
  private indice: Promise<Indice> = Promise.resolve(new Map())

  constructor(private readonly E: ActoresExtra) {}

  async numerosDe(a: Actor, tipo: string): Promise<readonly number[] | null> {
    const propios = a.valores?.filter(v => esNumero(v)) ?? []
    if (propios.length) return propios
    const { ctx } = this.E
    const st = ctx.st?.() ?? null
    if (st === null) return null
    if (st !== this.st) {
      this.st = st
      this.indice = ctx.sinGuion?.(st)
        ? Promise.resolve(new Map())
        : traerArchivo(`guion/st/${st}.json`).then(indexar, () => new Map())
    }
    const todas = (await this.indice).get(`${tipo}:${a.nombre}`) ?? []
    const I = valorDe(a.opts.I?.[0])
    const suyas = a.opts.I ? todas.filter(e => e.I === I) : todas
    const cual = suyas.find(e => !e.usada) ?? suyas[0] ?? todas[0]
    if (!cual) return null
    cual.usada = true
    return cual.numeros
  }
}

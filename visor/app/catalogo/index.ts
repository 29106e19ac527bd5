// The catalogue: one model of the pack at a time, on a turntable, in any of its motions.
import type { Object3D } from 'three'
import type { Animador } from '../../anim'
import { cargarAnims } from '../../anim'
import { decir } from '../../idioma'
import { dibujarSombras } from '../enlaces/sombras'
import { enVR, rig } from '../escena_base'
import { E } from '../estado'
import { sostenerVista } from '../jugador/vistas'
import { crearPlaca, soltarPlacas } from '../museo/placas'
import { esperar, soltarFigura } from '../nivel/actores'
import { cargarLugar, type Vigente } from '../nivel/cargador'
import { recalcular } from '../nivel/colisiones'
import { aplicarLuz } from '../nivel/materiales'
import { cargar, liberarModelo } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import { leerCatalogo, type Modelo, NO_CARGO, reposo } from './indice'
import { cuadroOrbita, encuadrar, orbitar } from './orbita'
import { girarPlato, montarPlato, poner, soltarPlato } from './plato'

export * from './indice'

/** In the headset one stands this far before the thing, m. */
const ANTE = 2.5

interface Pieza {
  modelo: Modelo
  /** Null: it couldn't be loaded. */
  o: Object3D | null
  an: Animador | null
  /** Names of its motions. */
  clips: readonly string[]
}

let pieza: Pieza | null = null
/** What was chosen last: the catalogue opens with it, and it can be put into a stage. */
let elegido: Modelo | null = null
let pedido = 0

/** Told when another model or another motion shows. */
export const alVer: (() => void)[] = []
const avisar = () => {
  for (const fn of alVer) fn()
}

export const modeloElegido = (): Modelo | null => elegido
export function elegirModelo(m: Modelo): void {
  elegido = m
  avisar()
}

export const clips = (): readonly string[] => pieza?.clips ?? []
export const clipActual = (): string | null => pieza?.an?.actual ?? null

export function tocarClip(nombre: string): void {
  pieza?.an?.tocar(nombre)
  avisar()
}

export const falloPieza = (): string | null => (pieza && !pieza.o ? decir(NO_CARGO) : null)

async function traer(modelo: Modelo): Promise<Pieza> {
  const o = await cargar(modelo.archivo).catch(() => null)
  if (!o) return { modelo, o, an: null, clips: [] }
  // It throws a shadow as people do.
  o.userData.muñeco = true
  const { anims, movimientos } = modelo
  const an = anims === undefined ? null : await esperar(o, anims, reposo(modelo))
  const todos = an && anims ? Object.entries((await cargarAnims(anims)).clips) : []
  const sirven = todos.flatMap(([clip, { cuadros }]) => (cuadros > 0 ? clip : []))
  // Those with a name come first.
  return {
    modelo,
    o,
    an,
    clips: [...movimientos.keys()]
      .filter(c => sirven.includes(c))
      .concat(sirven.filter(c => !movimientos.has(c))),
  }
}

function quitar(p: Pieza | null): void {
  p?.o?.removeFromParent()
  if (p?.o) soltarFigura(p.o)
}

/** Who leafs through the whole list keeps only what he looks at. */
function liberar({ archivo }: Modelo): void {
  if (archivo !== pieza?.modelo.archivo && archivo !== elegido?.archivo) liberarModelo(archivo)
}

function exponer(nueva: Pieza): void {
  const vieja = pieza
  quitar(vieja)
  soltarPlacas()
  pieza = nueva
  if (vieja) liberar(vieja.modelo)
  const { o, an, modelo } = nueva
  // Its measures are those of the pose that it takes.
  an?.mx.update(0)
  encuadrar(poner(o ?? crearPlaca(() => [decir(modelo.nombre), decir(NO_CARGO)])))
  avisar()
}

/** Shows a model of the catalogue; from elsewhere, the next time that it opens. */
export async function verModelo(m: Modelo): Promise<void> {
  elegirModelo(m)
  if (E.modo !== 'catalogo') return
  const mio = ++pedido
  // It may still be opening, with the one that was chosen before.
  await E.cargaNivel
  if (mio !== pedido) return
  const nueva = await traer(m)
  // Another one was chosen meanwhile, or the catalogue has closed.
  if (mio === pedido) exponer(nueva)
  else {
    quitar(nueva)
    if (E.modo === 'catalogo') liberar(m)
  }
}

/** The next or the previous one of the list, which has no end. */
export async function pasar(cuantos: number): Promise<void> {
  const { modelos } = await leerCatalogo()
  const n = modelos.length
  const i = elegido ? modelos.indexOf(elegido) : -1
  const otro = modelos[(i + cuantos + n) % n]
  if (otro) await verModelo(otro)
}

// ---------------------------------------------------------------- in and out

async function construir(vigente: Vigente): Promise<void> {
  const { modelos } = await vigente(leerCatalogo())
  elegido ??= modelos[0] ?? null
  montarPlato()
  if (elegido) exponer(await vigente(traer(elegido)))
  recalcular()
  sostenerVista('primera')
  E.agachado = E.reptando = false
  E.yaw = E.rumbo = E.pitch = 0
  rig.position.set(0, 0, ANTE)
  document.exitPointerLock?.()
  orbitar(true)
  aplicarLuz()
}

export const abrirCatalogo = (): Promise<void> => cargarLugar('catalogo', construir)

ponerComponente('catalogo', {
  soltar(): void {
    pedido++
    pieza = null
    orbitar(false)
    soltarPlato()
    soltarPlacas()
    sostenerVista(null)
  },
})

PASOS.reglas.catalogo = (_dt, dtReal) => {
  if (E.modo !== 'catalogo') return
  // Keys move the player's feet here, too; on the screen nobody sees them.
  if (!enVR()) rig.position.set(0, 0, ANTE)
  if (cuadroOrbita(dtReal) || enVR()) girarPlato(dtReal)
  dibujarSombras(dtReal)
}

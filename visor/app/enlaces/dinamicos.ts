// Ties what moves in a stage to the page: builds it with the stage, steps it, and tells rules and script of it.
import { Group, SRGBColorSpace, Vector3 } from 'three'
import { texturaCompartida } from '../../compartidos'
import { hex4 } from '../../comun/hash'
import { rutaSegura } from '../../comun/leer'
import { type Actor, type Caja, PARED, type Punto3 } from '../../comun/tipos_nivel'
import { MM } from '../../comun/unidades'
import { Dinamicos, type GuardiaMovil, type InfoCuadro, type Puerta, TIPOS_DINAMICOS } from '../../dinamicos'
import { ascensorConGuardia, H } from '../../guion_vivo'
import { type Segmento, vidaMax } from '../../juego'
import { dibujarTelop } from '../../telops'
import { telopsGuion } from '../../texturas_idioma'
import type { Bloque } from '../../vocast_zsl'
import { escucharMenu, mostrarCapas, pasoMenu } from '../ascensor_menu'
import { veloDaño } from '../avisos'
import { cam, mundo, rig, scene } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { crearActor, FILAS, ponerEnMundo, ubicarObjeto } from '../nivel/actores'
import type { Carga } from '../nivel/cargador'
import { recalcular } from '../nivel/colisiones'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import { guion } from './guion_vivo'

const vida = {
  leer: () => (E.juego ? Math.round(E.juego.vida * vidaMax(E.juego)) : 0),
  poner(v: number): void {
    if (!E.juego || E.juego.muerto) return
    if (v < vida.leer()) {
      veloDaño()
      E.juego.ov.causa = 'corriente'
    }
    E.juego.vida = v / vidaMax(E.juego)
  },
}

// ---------------------------------------------------------------- actors

/** A part of the stage with its model. The stage may have gone while that was on its way. */
async function pieza(a: Actor): Promise<boolean> {
  const { din } = E
  const o = a.modelo ? await cargar(a.modelo) : new Group()
  if (!din || din !== E.din) return false
  ubicarObjeto(o, a.p, a.d)
  ponerEnMundo(o, a)
  din.construir(a, o)
  return true
}

async function cielo(a: Actor): Promise<boolean> {
  const { din } = E
  if (!a.cielo) return false
  const tex = texturaCompartida(`assets/${a.cielo.img}`, { colorSpace: SRGBColorSpace })
  await tex.userData.listo
  if (tex.image && din === E.din) din?.ponerCielo(a.cielo, tex)
  return true
}

FILAS.push(
  { tipos: a => TIPOS_DINAMICOS.includes(a.tipo), crear: pieza },
  { tipos: ['ELECDAMAGE'], crear: a => E.din?.danoElectrico(a, vida) },
  { tipos: ['SPHERE', 'SPHERE2'], crear: cielo },
)

// ---------------------------------------------------------------- doors

const enMetros = (p: Punto3) => ({ x: p[0] * MM, y: p[1] * MM, z: p[2] * MM })
const caja = ([min, max]: Caja) => ({ min: enMetros(min), max: enMetros(max) })

/** The doors that a block of the script opens, whatever else holds. */
function puertasDe(bloque: Bloque): number[] {
  return bloque.flatMap(s => {
    if (!('cmd' in s) || s.cmd !== 'mesg') return []
    const [a, b] = s.args
    const es = (x: typeof a): x is { id: number } => typeof x === 'object' && x !== null && 'id' in x
    return es(a) && es(b) && b.id === H.ENTRAR ? [a.id] : []
  })
}

/** Zones in which the script opens a door: from then on the door itself looks who stands there. */
function trampasDelGuion(din: Dinamicos): void {
  const zonas = guion.zonasVigentes()
  const cajas = new Map<number, Caja[]>()
  for (const b of guion.binds) {
    const bloque = b.k === 'b' ? b.o : (guion.script?.procs[hex4(b.o)] ?? [])
    if (b.ev !== H.ENTRAR) continue
    for (const d of puertasDe(bloque)) cajas.set(d, [...(cajas.get(d) ?? []), ...(zonas[b.zona] ?? [])])
  }
  for (const p of din.puertas) {
    const suyas = cajas.get(p.actor.nombre)
    if (!p.trampas && suyas?.length && !din.puedeAbrir(p.actor.nombre, true).evento)
      din.ponerTrampas(p.actor.nombre, suyas.map(caja))
  }
}

// ---------------------------------------------------------------- stage

const info: InfoCuadro = {
  jugador: rig.position,
  guardias: E.guardias,
  vivo: g => !g.inactivo && !('accion' in g && g.accion === 'muerto'),
}

function conectar(din: Dinamicos): void {
  din.sonido = (id, pos, vol, modo) => ganchos.seEn?.(id, pos, vol, modo)
  din.correrProc = (id, args) => ganchos.correrProc?.(id, args)
  din.alCambiarParedes = recalcular
  din.alElevador = (a, estado) => void guion.alElevador(a, estado)
  din.llevarOrvek = paso => {
    rig.position.add(paso)
    E.pisoSeguro.copy(rig.position)
  }
  din.alBajar = g => reanudar(g)
  din.telopsGuion = telopsGuion
  din.dibujarTelop = (c, { img: png, x, y, sinIdioma }, img, k, alfa) =>
    img instanceof HTMLImageElement &&
    dibujarTelop(c, png, { x: x * k, y: y * k, kx: k, ky: k, alfa, img, sinIdioma })
  din.cargarImagen = async ruta => {
    const sana = rutaSegura(ruta)
    if (!sana) return null
    const img = new Image()
    img.src = `assets/${sana}`
    await img.decode().catch(() => null)
    return img.width ? img : null
  }
  // The inventory knows the doors' levels, and his card.
  const propia = din.puedeAbrir.bind(din)
  din.puedeAbrir = (nombre, esOrvek) => E.inventario?.puedeAbrir(nombre, esOrvek) ?? propia(nombre, esOrvek)
}

function reanudar(g: GuardiaMovil): void {
  const guardia = E.guardias.find(x => x === g)
  if (guardia) E.juego?.reanudarRuta(guardia)
}

type Muros = NonNullable<typeof E.juego>['muros']
let murosDe: Muros | null = null
const desde = new Vector3()
const rumbo = new Vector3()

/**
 * Nobody sees through a shut door, and no shot passes it. The rules know the stage's still walls only, and
 * build them anew when another map is shown.
 */
function cerrarVista(din: Dinamicos, muros: Muros, segs: Segmento[]): void {
  murosDe = muros
  const rayo = muros.rayo.bind(muros)
  /** A place for each door among the rules' walls: whoever hits one asks for its line. */
  const lugares = new Map<Puerta, number>()
  muros.rayo = (ox, oy, oz, dx, dy, dz, largo, bit) => {
    const t = rayo(ox, oy, oz, dx, dy, dz, largo, bit)
    if (bit !== PARED.vista) return t
    const p = din.puertaEn(desde.set(ox, oy, oz), rumbo.set(dx, dy, dz), Math.min(t, largo))
    const h = p?.puerta.hueco
    if (!p || !h) return t
    let i = lugares.get(p.puerta)
    if (i === undefined) {
      const [a, b] = [new Vector3(h.ax, h.y0, h.az), new Vector3(h.bx, h.y0, h.bz)]
      i = segs.push({ a, b, h: h.y1 - h.y0, flags: ABIERTA }) - 1
      lugares.set(p.puerta, i)
    }
    muros.tocado = i
    return p.t
  }
}
/** Who goes through the rules' walls one by one takes no notice of doors. */
const ABIERTA = PARED.jugador | PARED.guardias | PARED.vista | PARED.sinRadar

ponerComponente('dinamicos', {
  preparar(): void {
    const din = new Dinamicos({ scene, mundo, cam, paredes: E.colParedes })
    conectar(din)
    E.din = din
  },
  construir({ nivel, actores }: Carga): void {
    const { din } = E
    if (!din) return
    for (const a of actores) {
      // Whom a lift brings isn't there yet.
      if (a.tipo === 'ELEVATOR' && a.espera !== undefined)
        for (const g of E.guardias)
          if (g.nombre === a.espera) {
            g.inactivo = g.esperaAscensor = true
            g.o.visible = false
          }
      if (a.t && a.t > 0 && !ascensorConGuardia(a, nivel)) din.agenda(a.t, () => void mas(a, din))
    }
  },
  entrar(): void {
    if (E.din) trampasDelGuion(E.din)
  },
  soltar(): void {
    E.din?.destruir()
    E.din = null
    murosDe = null
    mostrarCapas()
  },
})

async function mas(a: Actor, din: Dinamicos): Promise<void> {
  if ((await crearActor(a)) && din === E.din) recalcular()
}

/** Once, when the page starts. */
export function conectarDinamicos(): void {
  PASOS.escenario.dinamicos = dt => {
    if (!E.din || !E.juego) return
    if (murosDe !== E.juego.muros) cerrarVista(E.din, E.juego.muros, E.juego.segs)
    if (dt > 0) pasoMenu()
    E.din.update(dt, info)
    mostrarCapas()
  }
  escucharMenu()
}

// The player's other body on the page: it takes the place of Orvek's for one mission, and his buttons are its own.
import { Box3, Mesh, type Object3D, Vector3 } from 'three'
import { PAD, WP } from '../../comun/equipo'
import { HUESO } from '../../comun/huesos'
import type { Registro } from '../../comun/leer'
import { Ticks } from '../../comun/ticks'
import { aparato, B, mando, nombreDe } from '../../controles'
import { decir, type Frase } from '../../idioma'
import { type Mallas, ManosOrvek } from '../../manos_orvek'
import { Arco, type Ataque, Estela, leerCuerpoPedido, Vessik } from '../../vessik'
import type { Boton } from '../../vr_paneles'
import { BrazoVista } from '../arma/brazo'
import { saltarChispa } from '../arma/efectos'
import { aviso, hayAviso } from '../avisos'
import { manos, ponerManos } from '../casco/manos'
import { enVR, mundo, rig } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { darBala, tope } from '../golpes'
import { soltarPared } from '../jugador/muro'
import { alternarAgachado, golpearPared, sordo } from '../jugador/posturas'
import { miraOrvek } from '../jugador/punteria'
import { camaraJuegoActiva, terceraPersona } from '../jugador/vistas'
import { puede } from '../modos'
import { soltarFigura } from '../nivel/actores'
import { cargar, liberarModelo } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import type { CuerpoOrvek, OtroCuerpo } from '../piezas'
import { cambiarCuerpo, construirCuerpo } from './cuerpo'

/** Height from which a blow leaves when one sees him from outside: standing, crouched; m. */
const ALTO = [1.1, 0.6] as const
/** Part of the hand's length at which the blade begins, and ticks of the blow in which it glows. */
const FILO = { desde: 0.35, ticks: [3, 12] } as const

/** All that there is while it is on. */
interface Puesto {
  modelo: string
  cuerpo: CuerpoOrvek
  /** Orvek's own, which waits. */
  orvek: CuerpoOrvek
  nombre: Frase | null
  manos: ManosOrvek
  brazo: BrazoVista | null
  /** From the wrist to the tip of what the hand holds, m. */
  largo: number
  estela: Estela
  arco: Arco
}
let puesto: Puesto | null = null
/** A body that comes after another one was asked for, or none, comes too late. */
let pedido = 0

// ---------------------------------------------------------------- its blows

const aim = { o: new Vector3(), d: new Vector3() }

/** Through his own eyes it goes where he looks or points; from outside, where the body faces. */
function mira(que: Ataque): typeof aim {
  const fuera = terceraPersona()
  if (!fuera || (que === 'rayo' && !camaraJuegoActiva())) {
    const m = miraOrvek()
    aim.o.copy(m.o)
    aim.d.copy(m.d)
    if (que === 'rayo') return aim
    aim.d.setY(0).normalize()
  } else aim.d.set(-Math.sin(E.rumbo), 0, -Math.cos(E.rumbo))
  aim.o.copy(rig.position).y += ALTO[E.agachado ? 1 : 0]
  return aim
}

/**
 * From outside one can't aim that well: a target ahead draws the blow to itself, and he turns to it. Cosine of how far
 * off the way it may be: the blade sweeps half a circle.
 */
const ATRAE: Readonly<Record<Ataque, number>> = { espada: 0, rayo: Math.cos(Math.PI / 5) }
/** A target is met in its middle, which may lie so far beyond the reach; m. */
const HONDO = 0.3
const al = new Vector3()
const hacia = new Vector3()

function buscarBlanco(o: Vector3, d: Vector3, lejos: number): void {
  const cono = ATRAE[vessik.que ?? 'rayo']
  let cerca = lejos + HONDO
  for (const b of E.cendral?.blancos?.todos ?? []) {
    if (!b.vivo) continue
    const l = al.subVectors(b.centro, o).length()
    const plano = Math.hypot(al.x, al.z)
    if (l >= cerca || al.x * d.x + al.z * d.z < cono * plano) continue
    cerca = l
    hacia.copy(al).divideScalar(l)
  }
  if (cerca >= lejos + HONDO) return
  d.copy(hacia)
  E.rumbo = Math.atan2(-d.x, -d.z)
}

const mano = new Vector3()
const punta = new Vector3()

/** The hand that is seen now. */
function manoVisible({ cuerpo, brazo }: Puesto): Object3D | undefined {
  if (terceraPersona()) return cuerpo.obj.getObjectByName(HUESO.mano)
  return (enVR() && manos.mallas?.right.visible ? manos.mallas.right : brazo?.mano) ?? undefined
}

/** Leaves in `mano` and `punta` where the blade begins and ends. */
function medirFilo(p: Puesto): void {
  const m = manoVisible(p)
  if (!m) {
    mano.copy(punta.copy(rig.position).setY(rig.position.y + 1))
    return
  }
  m.updateWorldMatrix(true, false)
  m.localToWorld(mano.set(0, -p.largo * FILO.desde, 0))
  m.localToWorld(punta.set(0, -p.largo, 0))
}

const vessik = new Vessik({
  juego: () => E.juego,
  mira,
  alcanzar(o, d, lejos, daño, hasta) {
    if (terceraPersona()) buscarBlanco(o, d, lejos)
    const r = E.armas?.bala(o, d, 1, daño, lejos)
    if (r) hasta.copy(r.impacto)
    else hasta.copy(o).addScaledVector(d, tope(o, d, lejos))
    darBala(o, d, hasta)
  },
  golpeando(que) {
    if (E.jefes) E.jefes.golpeVessik = que
  },
  se: (id, p) => ganchos.seEn?.(id, p),
  girar(rumbo) {
    if (terceraPersona()) E.rumbo = rumbo
  },
  alPegar(que, hasta, dio) {
    if (!puesto) return
    if (que === 'rayo') {
      medirFilo(puesto)
      puesto.arco.saltar(punta, hasta)
    }
    if (dio) saltarChispa(hasta, mira(que).d)
  },
})

// ---------------------------------------------------------------- its buttons

const otro: OtroCuerpo = {
  get activo() {
    return puesto !== null
  },
  enEscenario: false,
  botones: {},
  get gesto() {
    return vessik.gesto
  },
  get nombre() {
    return puesto?.nombre ? decir(puesto.nombre).toUpperCase() : null
  },
}

/** The ray's button, on whatever he uses. Rooms without things of their own read no pad for the menus. */
const apretaRayo = (): boolean =>
  otro.botones.R2 === true ||
  (E.inventario
    ? (E.inventario.padCuadro & PAD.R2) !== 0
    : E.teclas.KeyX === true || mando()?.buttons[B.R2]?.pressed === true)

/** With his back to a wall he turns about first: what he leans on may be what he wants to cut. */
function atacar(que: Ataque): void {
  if (sordo()) return
  if (E.pared) {
    const { rumbo } = E.pared
    soltarPared()
    E.rumbo = rumbo + Math.PI
  }
  vessik.atacar(que)
}

/** What the headset's buttons do; keys, pad and fingers come by the ways of Orvek's own. */
const EN_CASCO: readonly (readonly [Boton, () => void])[] = [
  ['circulo', golpearPared],
  ['cuadrado', () => atacar('espada')],
  ['cruz', alternarAgachado],
]
const antes = { rayo: false, botones: new Set<Boton>() }

function leerBotones(juega: boolean): void {
  for (const [n, hacer] of EN_CASCO) {
    const si = otro.botones[n] === true
    if (si && !antes.botones.has(n) && juega) hacer()
    if (si) antes.botones.add(n)
    else antes.botones.delete(n)
  }
  const rayo = apretaRayo()
  if (rayo && !antes.rayo && juega) {
    atacar('rayo')
    if (vessik.que === 'rayo' && terceraPersona() && !camaraJuegoActiva()) {
      const { d } = mira('rayo')
      E.rumbo = Math.atan2(-d.x, -d.z)
    }
  }
  antes.rayo = rayo
}

/** On a phone the buttons say it themselves, and a room's own advice says more. */
function enseñar(): void {
  if (aparato() === 'tactil' || hayAviso()) return
  const [espada, rayo] = [nombreDe('cuadrado'), nombreDe('r2')]
  aviso(decir({ en: `${espada}: blade · ${rayo}: ray`, es: `${espada}: espada · ${rayo}: rayo` }), 5000)
}

const ticks = new Ticks()
let jugaba = false

function cuadro(dt: number): void {
  if (!puesto) return
  const juega = dt > 0 && E.juego?.activo === true && puede('cuerpo')
  if (juega && !jugaba) enseñar()
  if (dt > 0) jugaba = juega
  leerBotones(juega)
  const n = ticks.pasar(dt)
  if (n > 0) medirFilo(puesto)
  for (let i = 0; i < n; i++) {
    puesto.arco.cuadro(punta)
    vessik.cuadro()
  }
  const { que, t } = vessik
  puesto.brazo?.cuadro(vessik, ticks.fraccion)
  const [desde, hasta] = FILO.ticks
  if (que === 'espada' && t >= desde && t <= hasta && dt > 0) {
    medirFilo(puesto)
    puesto.estela.cuadro(dt, mano, punta)
  } else puesto.estela.cuadro(dt)
}

// ---------------------------------------------------------------- on and off

/** What the hand holds reaches so far from its wrist, m. */
function medirMano(m: Mallas | null): number {
  let y = -0.1
  for (const parte of m?.right.children ?? []) {
    if (!(parte instanceof Mesh)) continue
    caja.setFromBufferAttribute(parte.geometry.attributes.position)
    y = Math.min(y, caja.min.y)
  }
  return -y
}
const caja = new Box3()

/** The other body of the challenge rooms. Whoever can't be built isn't put on. */
export const otroCuerpo = {
  get actual(): Object3D | null {
    return puesto?.cuerpo.obj ?? null
  },

  async activar(cfg: Registro): Promise<void> {
    const mio = ++pedido
    const pide = leerCuerpoPedido(cfg)
    if (!pide) throw new Error('it has no model')
    // First: its model may be the same.
    quitar()
    const suyas = new ManosOrvek(() => cargar(pide.modelo))
    const [cuerpo, mallas] = await Promise.all([
      construirCuerpo(pide.modelo, { anims: pide.animsOrvek, propias: pide.anims, armado: false }),
      suyas.preparar(),
    ])
    if (mio !== pedido || !E.cuerpo) {
      soltarFigura(cuerpo.obj)
      suyas.soltar()
      return
    }
    const orvek = cambiarCuerpo(cuerpo)
    if (!orvek) return
    if (mallas) ponerManos(suyas)
    puesto = {
      ...{ modelo: pide.modelo, cuerpo, orvek, nombre: pide.nombre, manos: suyas },
      brazo: mallas && new BrazoVista(mallas),
      largo: medirMano(mallas),
      estela: new Estela(mundo),
      arco: new Arco(mundo),
    }
    jugaba = false
    E.inventario?.equiparArma(WP.NINGUNA)
  },

  desactivar(): void {
    pedido++
    quitar()
  },

  /** The action button's blow, in place of Orvek's fists. */
  golpear(): boolean {
    vessik.atacar('espada')
    return true
  },
}

function quitar(): void {
  if (!puesto) return
  const { modelo, cuerpo, orvek, manos: suyas, brazo, estela, arco } = puesto
  puesto = null
  vessik.soltar()
  otro.botones = {}
  estela.soltar()
  arco.soltar()
  brazo?.soltar()
  ponerManos(null)
  suyas.soltar()
  cambiarCuerpo(orvek)
  soltarFigura(cuerpo.obj)
  liberarModelo(modelo)
}

/** After whoever fires and carries, and before the rooms. */
export function conectarVessik(): void {
  E.otroCuerpo = otro
  const { disparar, soltarDisparo } = ganchos
  ganchos.disparar = () => {
    if (!puesto) disparar?.()
    else if (E.juego?.activo && puede('cuerpo')) atacar('espada')
  }
  // It holds nothing that could be let go.
  ganchos.soltarDisparo = () => {
    if (!puesto) soltarDisparo?.()
  }
  PASOS.reglas.vessik = cuadro
  ponerComponente('vessik', { soltar: otroCuerpo.desactivar })
}

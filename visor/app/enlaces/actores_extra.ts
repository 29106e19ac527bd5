// Ties the props to the page: their manager hangs on the stage's moving parts, and this is what the stage gives
// to it. Shots and blasts reach them through `golpes.ts`.
import { Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { ActoresExtra, LAMP } from '../../actores_extra'
import { IT } from '../../comun/equipo'
import type { Actor } from '../../comun/tipos_nivel'
import { ANG, FPS, MM } from '../../comun/unidades'
import { Dinamicos } from '../../dinamicos'
import { H } from '../../guion_vivo'
import { type Juego, MODO } from '../../juego'
import { enVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { BALAS, explotar, TOPES } from '../golpes'
import { camaraJuegoActiva, porSusOjos } from '../jugador/vistas'
import { FILAS } from '../nivel/actores'
import { type Carga, zqc } from '../nivel/cargador'
import { recalcular } from '../nivel/colisiones'
import { leerIndice } from '../nivel/indice'
import { luzEn, teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { primerGolpe } from '../nivel/rayos'
import { ponerComponente } from '../orden'
import { crearDeEntrada } from './actores_guion'
import { guion } from './guion_vivo'
import { rumboOrvek } from './juego'

/** Damage of a prop that blows up, and of a guard's bullet to a prop. */
const DAÑO_EXPLOSION = 128
const DAÑO_BALA = 64

/** The manager of the stage that runs. */
let props: ActoresExtra | null = null

let sinGuion: string[] = []
const postura = { agachado: false, reptando: false, pared: false, rumbo: 0 }
const mirada = { rumbo: 0, pitch: 0 }
const accion = { accion: 0, cuadro: 0 }
const punto = new Vector3()

const gameOverEnCurso = () =>
  !E.juego || E.juego.muerto || E.muerteOrvek !== null || E.gameOver?.activo === true

/** The stage is being built or taken down: walls and floors are gathered once for all, not for each pane. */
let enObra = false
function alCambiar(): void {
  if (!enObra) recalcular()
}

/**
 * What props run while the stage is being built, such as laying out items: its script comes after them, and the old
 * one would answer. Null once it is there.
 */
let esperanGuion: [id: number, args: number[]][] | null = null

/** Models follow the light; what a prop has drawn itself stays in its place, and takes the light of that once. */
function iluminar(o: Object3D): void {
  const m = o instanceof Mesh ? o.material : null
  if (m instanceof MeshBasicMaterial && m.userData.propio) m.color.copy(luzEn(o.getWorldPosition(punto)))
  else teñir(o)
}

export const contexto: ActoresExtra['ctx'] = {
  cargar,
  teñir: iluminar,
  st: () => E.nivel?.id ?? null,
  sinGuion: st => sinGuion.some(p => st.startsWith(p)),
  pisos() {
    // Chairs look for their floor while the stage is still being built.
    if (enObra && !E.colPisos.length) recalcular()
    return E.colPisos
  },
  alCambiar,
  accionOrvek() {
    const m = E.orvekScript.motion
    if (!m?.clip) return null
    accion.accion = m.n
    accion.cuadro = Math.floor(m.t * FPS)
    return accion
  },
  hueso: i => E.cuerpo?.obj.getObjectByName(`hueso_${i}`)?.getWorldPosition(punto).clone() ?? null,
  // The script, which knows routes, too, enters the stage only when its props stand.
  async ruta(mapa, ruta) {
    const { mapas, principal } = E.nivel ?? { mapas: [] }
    const archivo = (mapas.find(m => m.id === mapa) ?? mapas.find(m => m.id === principal))?.zqc_json[0]
    return (archivo ? await zqc(archivo) : null)?.rutas[ruta]?.puntos ?? []
  },
  zqc: () => E.hz,
  orvek: () =>
    Object.assign(postura, {
      agachado: E.agachado,
      reptando: E.reptando,
      pared: E.pared !== null,
      rumbo: rumboOrvek(),
    }),
  objetoDe: nombre =>
    nombre === H.ORVEK
      ? (E.cuerpo?.obj ?? null)
      : (E.guardias.find(g => g.nombre === nombre && !g.borrado)?.o ?? null),
  detectorMinas: () => E.inventario?.item === IT.MINED,
  termica: () => E.inventario?.item === IT.THERMG,
  arma: () => E.inventario?.arma ?? -1,
  dañarOrvek: n => void E.juego?.dañoOrvek(n, MODO.puño),
  explotar(p) {
    if (!E.armas) return false
    explotar(p, DAÑO_EXPLOSION, -1)
    return true
  },
  enGameOver: gameOverEnCurso,
  gameOver(proc) {
    if (gameOverEnCurso() || !E.juego) return false
    E.juego.muerto = true
    E.juego.vida = 0
    E.inventario?.setVida(0)
    if (proc !== null && proc > 0) ganchos.correrProc?.(proc)
    ganchos.gameOver?.()
    return true
  },
  mensaje: (nombre, v) =>
    guion.op.mensaje?.(nombre & 0xffff, v, { trampa: false, entrada: false, origen: { tipo: 'actor' } }) ??
    false,
  primeraPersona: () => enJuegoReal() && !enVR() && porSusOjos(),
  mirada() {
    const juego = camaraJuegoActiva()
    mirada.rumbo = juego ? E.rumbo : E.yaw
    mirada.pitch = juego ? -E.mirarJ * ANG : E.pitch
    return mirada
  },
  ponerMirada(rumbo, pitch) {
    if (camaraJuegoActiva()) {
      E.rumbo = rumbo
      E.mirarJ = -pitch / ANG
    } else {
      E.yaw = rumbo
      E.pitch = pitch
    }
  },
  padDemo(si) {
    const s = E.orvekScript
    if (si && E.padFindtrap === null) {
      E.padFindtrap = s.sinPad
      s.sinPad = true
    } else if (!si && E.padFindtrap !== null) {
      s.sinPad = E.padFindtrap
      E.padFindtrap = null
    }
  },
}

/** Hung on somebody's body: made once the player and the guards have theirs. */
const colgados: Actor[] = []

FILAS.push({
  tipos: a => props?.maneja(a) ?? false,
  crear(a) {
    if (!enObra || a.tipo !== 'BELONG') return props?.crear(a) ?? false
    colgados.push(a)
    return true
  },
})

/** Program that the lamps beside a door run when it opens, shuts, or refuses somebody. */
const LAMPARA_PUERTA = { abre: 'a', cierra: 'c', niega: 'n' } as const

/** Guards' bullets end at props' walls, too, and break what stands there. */
function detenerBalas(juego: Juego): void {
  const vuelan = juego.balasCuadro.bind(juego)
  juego.balasCuadro = pies => {
    // Before they fly on: whoever stands close behind a pane isn't hit through it.
    if (props?.muros.length)
      for (const b of juego.balas) {
        const g = primerGolpe(b.p, b.d, b.v, props.muros)
        if (!g || (b.pared && !juego.libre(b.p, g.punto))) continue
        props.golpeBala(b.p, b.d, g.punto, DAÑO_BALA)
        b.recorrido = b.alcance
      }
    vuelan(pies)
  }
}

ponerComponente('extras', {
  preparar(): void {
    const { din } = E
    if (!(din?.extras instanceof ActoresExtra)) return
    props = din.extras
    props.ctx = contexto
    enObra = true
    din.alCambiarParedes = alCambiar
    esperanGuion = []
    const { correrProc } = din
    din.correrProc = (id, args) => {
      if (esperanGuion) esperanGuion.push([id, args])
      else correrProc?.(id, args)
    }
    din.alPuerta = ({ lamparas }, que) => {
      for (const l of lamparas) props?.mensaje(l, [LAMP.PROGRAMA, LAMPARA_PUERTA[que].charCodeAt(0)])
    }
  },
  async construir({ vigente }: Carga): Promise<void> {
    enObra = false
    if (E.juego) detenerBalas(E.juego)
    await vigente(Promise.all(colgados.splice(0).map(a => props?.crear(a))))
  },
  async entrar(c: Carga): Promise<void> {
    await crearDeEntrada(c)
    const procs = esperanGuion ?? []
    esperanGuion = null
    for (const [id, args] of procs) E.din?.correrProc?.(id, args)
  },
  soltar(): void {
    enObra = true
    colgados.length = 0
    esperanGuion = null
    props = null
    E.padFindtrap = null
  },
})

/** Once, when the page starts. */
export function conectarExtras(): void {
  Dinamicos.crearExtras = din => new ActoresExtra(din)
  // A shot stops at walls that props have put up, before whoever stands behind them.
  TOPES.push((o, d, lejos) => (props ? (primerGolpe(o, d, lejos, props.muros)?.distancia ?? null) : null))
  BALAS.push((o, d, hasta) => props?.golpeBala(o, d, hasta)?.punto ?? null)
  ganchos.derretir = (p, ticks) =>
    void props?.meltDie(
      p.toArray().map(v => v / MM),
      ticks,
    )
  void leerIndice().then(i => {
    sinGuion = i.sinGuion
  })
}

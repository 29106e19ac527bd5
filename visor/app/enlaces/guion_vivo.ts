// The level script on the page: what it hears of the stage, and how its orders reach whoever carries them out.
import { Color, Vector3 } from 'three'
import { blurGuion } from '../../blur_guion'
import { NoLlega } from '../../comun/archivo'
import { registrar } from '../../comun/registro'
import type { Actor, Punto3 } from '../../comun/tipos_nivel'
import { limitar } from '../../comun/unidades'
import { ducto } from '../../ducto'
import {
  dirDesdeYaw,
  ESTADO,
  efectosPorDefecto,
  estadoOrvek,
  GuionVivo,
  H,
  type InfoMensaje,
  type Jugador,
  manejadorMensajes,
  PAD,
  type Rastreado,
  sonidoPorDefecto,
  TIPOS_SENSOR,
} from '../../guion_vivo'
import { SincEscenarios } from '../../sinc_escenarios'
import { sonido } from '../../sonido'
import { mundo, rig, scene } from '../escena_base'
import { E, enJuegoReal, sinPad } from '../estado'
import { ganchos } from '../ganchos'
import { cuadradoApretado } from '../jugador/punteria'
import { camaraJuegoActiva, porSusOjos } from '../jugador/vista'
import { menuGuion } from '../modos'
import { crearActor, quitarActor } from '../nivel/actores'
import { type Carga, ponerLuz, zqcCargado } from '../nivel/cargador'
import { recalcular } from '../nivel/colisiones'
import { leerIndice } from '../nivel/indice'
import { contarObra, entradaTotal, mapaVisible, recargaMapas, reinicioTotal } from '../nivel/mapas_exclusivos'
import { PASOS, ponerComponente } from '../orden'
import { guionSalidas, irA } from '../salidas'
import { alModo, rumboOrvek } from './juego'

const efectos = efectosPorDefecto({ desenfoque: blurGuion })
menuGuion.cine = efectos.hayCine
/** The script's own fades and cinema bars, for scenes that it stages. */
export const cine: Pick<typeof efectos, 'efecto' | 'hayCine' | 'quitarCine' | 'barrasCine' | 'fundidos'> =
  efectos
export function limpiarPantalla(): void {
  efectos.limpiar()
  menuGuion.jamming = menuGuion.radarApagado = false
}

type Consumidor = (destino: number, valores: readonly number[], info: InfoMensaje) => boolean

const porDefecto = manejadorMensajes({
  din: () => E.din,
  guardias: () => E.guardias,
  juego: () => E.juego,
  sensores: () => E.sensores,
  camJuego: () => E.camJuego,
  puertaDeEvento: nombre => E.din?.puertaDeEvento?.(nombre) ?? false,
  mundo: () => mundo,
  colParedes: () => E.colParedes,
  recalcular,
  rutaDe: (mapa, ruta) => guion.rutaDe(mapa, ruta),
  efectos,
  vec: (x, y, z) => new Vector3(x, y, z),
})

/** Messages of the entry pass that nobody took: their actors are built a moment later. */
const deEntrada: Parameters<Consumidor>[] = []

/** Who is asked for a script message, in this order; the first that answers true ends it. */
export const CADENA: Record<string, Consumidor | null> = {
  /** Movie player, characters, encounters, squads: each wraps its own in when it first needs it. */
  tropas: null,
  /** Encounters that were built after the entry's messages; the others have heard them. */
  jefes: null,
  torres: null,
  orvek: (d, v, info) => d === H.ORVEK && (ganchos.mensajeOrvek?.(v, info) ?? true),
  dinamicos: (d, v) => E.din?.mensaje?.(d, v) ?? false,
  ducto: (d, v) => ducto.mensaje(d, v),
  reglas: (d, v) => E.juego?.mensaje(d, v) ?? false,
  porDefecto,
  entrada: (d, v, info) => {
    if (info.entrada && !info.reenviado) deEntrada.push([d, v, info])
    return false
  },
  extra: null,
}

export const mensajesGuion: Consumidor = (d, v, info) => {
  for (const c of Object.values(CADENA)) if (c?.(d, v, info)) return true
  return false
}

/** A cut to a fixed shot is seen from above only: the other views are the player's own. */
function cortarA(c: Actor['corte']): true {
  if (c && camaraJuegoActiva()) E.camJuego?.corte(c.ojo, c.centro, c.zoom, Math.max(1, c.cuadros))
  return true
}

let sinGuion: string[] = []
void leerIndice().then(i => {
  sinGuion = i.sinGuion
})

export const guion: GuionVivo = new GuionVivo({
  registro: t => registrar('guion', t),
  sinGuion: st => sinGuion.some(p => st.startsWith(p)),
  reinicio: () => {
    limpiarPantalla()
    E.padGuion.suelto = false
    Object.assign(E.orvekScript, { frenado: false, sinPad: false, destino: null })
    ganchos.cortarMotion?.()
    habiaGuardias = false
  },
  gameOverEnCurso: () => E.juego?.muerto === true || E.muerteOrvek !== null || E.gameOver?.activo === true,
  entradaTotal,
  reinicioTotal: () => reinicioTotal(quitarActor),
  recargaMapas: ids =>
    void recargaMapas(ids, z => {
      guion.zonasMapa = z
    }),
  mapaVisible,
  crearActor: a => {
    if (!E.nivel) return false
    if (TIPOS_SENSOR.has(a.tipo)) return !!E.sensores?.agregar(a)
    const hecho = (ganchos.crearJefe?.(a) ?? ganchos.crearIdria?.(a) ?? crearActor(a)).then(si => {
      if (si) recalcular()
      return si
    })
    contarObra(hecho)
    return hecho
  },
  destruirActor: a => {
    E.sensores?.quitar(a)
    quitarActor(a)
    recalcular()
  },
  efecto: a => {
    if (a.tipo === 'CAMERASHAKE') return E.camJuego?.sacudir(a) ?? true
    if (a.tipo === 'CAT_IN') return cortarA(a.corte)
    return efectos.efecto(a)
  },
  finCorte: () => {
    if (E.camJuego) E.camJuego.corteActivo = null
  },
  keshOrvek: id => ganchos.keshOrvek?.(id),
  colocarOrvek: (a, info) => {
    if ((info.trasDemo || info.origen?.tipo === 'reinicio') && a.p && !a.sinLugar)
      ganchos.colocarOrvek?.(a, Number(guion.vars.get('$w:L0020')))
  },
  zqc: zqcCargado,
  mensaje: mensajesGuion,
  cargar: (st, info) => {
    if (E.cambiando || E.cargaNivel) return
    const mismo = st === E.nivel?.id
    if ('recarga' in info || 'reinicio' in info) {
      void irA(st, mismo ? { ...E.entradaActual } : {})
      return
    }
    if (mismo) return
    const p = info.p.some(v => v !== 0) ? info.p : undefined
    void irA(st, { p, rot: info.rot, m: info.m ?? undefined, n: info.n, desde: info.desde })
  },
  luz: ({ d, c, a }) => {
    const antes = E.luzNivel
    const [dir, color] = antes?.main ?? [E.dirSombra.toArray(), [0, 0, 0]]
    ponerLuz({ luces: antes?.luces ?? [], amb: a ?? antes?.amb ?? [0, 0, 0], main: [d ?? dir, c ?? color] })
  },
  sonido: sonidoPorDefecto(sonido),
  mapa: ({ fondo }) => {
    if (!fondo) return
    const [r, g, b] = fondo.map(c => limitar(c, 0, 255) / 255)
    scene.background = new Color().setRGB(r, g, b, 'srgb')
  },
  camara: r => E.camJuego?.camera(r),
  menu: op => {
    if (op.j) menuGuion.jamming = Boolean(op.j[0])
    if (op.r) menuGuion.radarApagado = !op.r[0]
  },
  pad: op => {
    if (op.r) Object.assign(E.padGuion, { suelto: true, desde: guion.t, st: E.nivel?.id ?? null })
    if (op.s) E.padGuion.suelto = false
  },
})

// ---- The player, as the script sees him ----

const jugador: Jugador = { pos: rig.position, dir: 0, estado: 0, botones: 0, primeraPersona: false }
const BOTONES: [tecla: string, bit: number][] = [
  ['KeyE', PAD.TRIANGULO],
  ['KeyG', PAD.CIRCULO],
  ['KeyC', PAD.CRUZ],
]
let botonesAntes = 0
const opEstado = {
  agachado: false,
  reptando: false,
  primeraPersona: false,
  moviendo: false,
  pared: false,
  caja: false,
  golpe: false,
}
let xAntes = 0
let zAntes = 0

function describirJugador(): Jugador {
  // A tap may begin and end between two frames: the action button was kept for that.
  const tocado = E.botonesGuion
  E.botonesGuion = 0
  let botones = cuadradoApretado() ? PAD.CUADRADO : 0
  for (let i = 0; i < BOTONES.length; i++) if (E.teclas[BOTONES[i][0]]) botones |= BOTONES[i][1]
  const { x, z } = rig.position
  const primera = porSusOjos()
  opEstado.agachado = E.agachado
  opEstado.reptando = E.reptando
  opEstado.primeraPersona = primera
  // A recorded pad that pushes against a wall walks, too.
  const graba = E.pdMov.f !== 0 || E.pdMov.s !== 0
  opEstado.moviendo = graba || Math.abs(x - xAntes) + Math.abs(z - zAntes) > 0.001
  opEstado.pared = E.pared !== null
  opEstado.caja = E.inventario?.enCaja ?? false
  opEstado.golpe = E.tGolpePared > 0
  xAntes = x
  zAntes = z
  jugador.dir = dirDesdeYaw(rumboOrvek())
  jugador.estado = estadoOrvek(opEstado) | (ducto.activo ? ESTADO.INTRUDE : 0)
  // Without his pad he presses nothing; a shot that any button ends still hears them all.
  const sordo = sinPad() && guion.cortes.size === 0
  jugador.botones = sordo ? 0 : (botones & ~botonesAntes) | tocado
  jugador.primeraPersona = primera
  botonesAntes = botones
  return jugador
}

/** Guards set off trap zones, too. */
const rastreados: Rastreado[] = []
const fichas = new WeakMap<object, Rastreado>()
function describirGuardias(): Rastreado[] {
  rastreados.length = 0
  for (let i = 0; i < E.guardias.length; i++) {
    const g = E.guardias[i]
    if (g.inactivo || g.faseout) continue
    let f = fichas.get(g)
    if (!f) fichas.set(g, (f = { nombre: g.nombre, pos: g.o.position }))
    rastreados.push(f)
  }
  return rastreados
}

// ---- What the script wants to hear of ----

let habiaGuardias = false
const enPie = (g: (typeof E.guardias)[number]) => !g.inactivo && !g.faseout && g.accion !== 'muerto'
/** The last guard has fallen. */
function contarGuardias(): void {
  const hay = E.guardias.some(enPie)
  if (habiaGuardias && !hay) guion.sinGuardias()
  habiaGuardias = hay
}

/** Without a session nobody else tells the script what the player carries. */
const equipo = new SincEscenarios()
function sincronizarEquipo(dt: number): void {
  if (E.partida || E.cendral?.activo || E.cargaNivel || !enJuegoReal()) equipo.olvidar()
  else equipo.tick(dt, E.inventario, guion.vars, E.juego)
}

/** The stage in which the player goes on after his death: its script keeps what it had saved. */
let sigueEn: string | null = null
/** The save point's place when the stage began: another one is the script's own. */
let alEmpezar = ''
const puntoGuardado = (): Punto3 => {
  const { sv } = guion
  return [sv.get('$w:L0010'), sv.get('$w:L0012'), sv.get('$w:L0014')]
}

ponerComponente('guion', {
  precargar(st: string): void {
    void guion.precargar(st)
  },
  async entrar({ nivel, entrada, vigente }: Carga): Promise<void> {
    if (nivel.id.startsWith('vr')) return
    deEntrada.length = 0
    // Whoever has walked here from another stage brings what he did there, also without a campaign.
    const sigue = E.partida !== null || sigueEn === nivel.id || entrada.desde !== undefined
    sigueEn = null
    const hay = await vigente(
      guion.cargarEscenario(nivel.id, {
        nivel,
        entrada: sigue ? 'partida' : 'disco',
        // A session has written the arrival: this one may be older than the scenes on the way.
        carga: E.partida ? { n: entrada.n } : { m: entrada.m, p: entrada.p, n: entrada.n },
        // Without a scene player nobody would ever report them as over.
        demosVisor: E.demo ? nivel.demos : [],
      }),
    )
    // Nobody would open its doors.
    if (!hay && guion.falla instanceof NoLlega) throw guion.falla
    alEmpezar = String(puntoGuardado())
  },
  soltar(): void {
    limpiarPantalla()
    guion.cancelarVoz()
    guion.limpiarEscenario()
    // A document that is still on its way comes too late.
    guion.entradas++
    habiaGuardias = false
  },
})

ponerComponente('mensajes', {
  entrar(): void {
    for (const [d, v, info] of deEntrada.splice(0)) mensajesGuion(d, v, { ...info, reenviado: true })
  },
})

export function conectarGuion(): void {
  PASOS.guion.guion = dt => {
    if (enJuegoReal() && !E.cargaNivel) {
      guion.actualizar(dt, describirJugador(), describirGuardias())
      contarGuardias()
    }
    sincronizarEquipo(dt)
  }
  alModo.push(m => {
    if (m !== 'fin') guion.alerta(m)
  })
  ganchos.tiempoGuion = () => guion.t
  ganchos.trampaDePie = () => guion.orvek !== null && guion.trampaDePie(guion.orvek)
  ganchos.correrProc = (id, args) => void guion.correrProc(id, args)
  ganchos.alTomarItem = a => void guion.alTomarItem(a)
  guionSalidas.entrar = zona => {
    const dentro = () => guion.adentro.get(H.ORVEK)?.has(zona)
    if (!guion.orvek || dentro()) return
    guion.trampas(guion.orvek)
    if (!dentro()) guion.trampa(zona)
  }
  guionSalidas.continuar = () => {
    const p = puntoGuardado()
    guion.continuar()
    sigueEn = guion.st
    if (String(p) === alEmpezar) return null
    return { p, rot: guion.vars.get('$w:G0002'), m: guion.vars.get('$s:L000e') }
  }
  guionSalidas.pendiente = zona => guion.cola.some(e => guion.enTrampa(e.origen)?.zona === zona)
  guionSalidas.destino = zona => {
    const u = guion.ultimaCarga
    if (u?.zona !== zona || !('p' in u.info)) return null
    const { p, rot, m, n } = u.info
    return { st: u.dest, entrada: { p, rot, m: m ?? undefined, n } }
  }
}

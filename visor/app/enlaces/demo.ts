// Ties the scenes to the page: what their player is given, and who asks for them: a stage that is entered or left,
// and its script. Each of these ends in `demosTerminadas`, or the script would wait for ever.
import type { Object3D } from 'three'
import { GUARDADA } from '../../comun/guardadas'
import { interruptores } from '../../comun/preferencias'
import { registrar } from '../../comun/registro'
import type { Entrada, Nivel } from '../../comun/tipos_nivel'
import { cargarCadenas, Demo, leerPaso, type PasoCadena } from '../../demo'
import { dibujarTelop } from '../../telops'
import { pantallaCarga } from '../avisos'
import { conectarCineVR, dibujarCineInmersivo, salirDeEscena } from '../casco/cine'
import { cam, enVR, R, scene } from '../escena_base'
import { JUEGO_APARTE } from '../escenas/apartar'
import { type Apartar, Corredor, type OpcionesCorrer } from '../escenas/corredor'
import { colgarRadioCadena, dibujarRadioCadena, hayRadioCadena, radioDeCadena } from '../escenas/radio'
import { E } from '../estado'
import { pisoBajo } from '../jugador/control'
import { hayEscena } from '../modos'
import { ganchosCarga } from '../nivel/cargador'
import { leerIndice } from '../nivel/indice'
import { leerNivel, leerZqc } from '../nivel/leer_nivel'
import { actualizarTintes, soltarTintes, teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { ponerComponente, TOMAN } from '../orden'
import { guionSalidas } from '../salidas'
import { dibujarDemo } from './agua'
import { empezarGrabacion, guardarGrabacion } from './grabador'
import { guion } from './guion_vivo'
import { movie, negro } from './paddemo'

// ---------------------------------------------------------------- the player

/** Floors further down belong to another storey, m. */
const HONDO = 4
/** Models that wear the light of their place. */
const teñidos = new Set<Object3D>()

const demo = new Demo({
  scene,
  encuadre: 'auto',
  cargar,
  leerNivel,
  leerZqc,
  dibujarTelop,
  // A headset's own page counts as hidden while one looks through it.
  oculta: () => document.hidden && !enVR(),
  // A scene that plays elsewhere has floors of its own.
  pisoEn: (x, y, z) => (demo.escena === scene ? pisoBajo(x, y, z, HONDO) : null),
  alCrearModelo(o) {
    if (demo.escena !== scene) return
    teñir(o)
    teñidos.add(o)
  },
  alMensaje: (destino, valores) =>
    registrar('demo', `MESSAGE ${[destino, ...valores].map(v => `#${(v & 0xffff).toString(16)}`).join(' ')}`),
})

const tintes: Apartar = () => () => {
  soltarTintes(teñidos)
  teñidos.clear()
}
const volumen: Apartar = () => {
  demo.volumen = GUARDADA.sonido.leer() ? 1 : 0
  return () => {}
}

const grabacion: Apartar = pasos => {
  const graba = empezarGrabacion()
  const escenas = pasos.flatMap(p => p.demo ?? []).join('-')
  return () => {
    if (graba) void guardarGrabacion(escenas || 'cadena')
  }
}

const corredor = new Corredor({
  demo,
  apartar: [...JUEGO_APARTE, tintes, volumen, grabacion],
  radio: radioDeCadena,
  colgar: colgarRadioCadena,
  terminadas: pasos => guion.demosTerminadas(pasos),
})

/** Scenes of the loaded stage are drawn in it; a step that names none plays wherever one is. */
const enEscena = (st: string | undefined): boolean => st === undefined || st === E.nivel?.id

export const correrDemos = (pasos: readonly PasoCadena[], op: OpcionesCorrer = {}): Promise<void> =>
  corredor.correr(pasos, op)

/** Looks after a video of the gallery: first after so long, then again and again, ms. */
const VIGILA = { primera: 1500, cada: 400 } as const

/** A video of the pack, until it is over, cut, or found to have nothing to show. */
async function verVideo(id: string): Promise<void> {
  const graba = empezarGrabacion()
  await new Promise<void>(listo => {
    const fin = () => {
      clearTimeout(reloj)
      listo()
    }
    const mirar = () => {
      if (movie.activo && movie.estado !== 'sin-video') {
        reloj = setTimeout(mirar, VIGILA.cada)
        return
      }
      movie.cortar()
      fin()
    }
    let reloj = setTimeout(mirar, VIGILA.primera)
    movie.iniciar({ tipo: 'MOVIE', nombre: Number.parseInt(id, 16), opts: {} }, { negro, alTerminar: fin })
  })
  if (graba) await guardarGrabacion(`video_${id}`)
}

/** Ends the running chain. */
export const pararDemos = (): void => corredor.parar()

/** A scene or a video that the gallery shows. */
export const verDeGaleria = (it: { tipo: string; id: number | string; st: string }): Promise<void> =>
  it.tipo === 'video'
    ? verVideo(String(it.id))
    : correrDemos([{ st: it.st, demo: Number(it.id) }], { galeria: true })

// ---------------------------------------------------------------- who asks for them

/** Whoever names a stage in the address wants to be there, not to watch; `&escenas` shows what a player sees. */
const SIN_ESCENAS = interruptores.has('esc') && !interruptores.has('escenas')
/** Nor does the title's demonstration stop for them. */
const sinEscenas = () => SIN_ESCENAS || !!E.titulo?.demoAtraccion

/** Scenes that belong to the story's course: they count as seen where nobody watches. */
async function contar(pasos: readonly PasoCadena[]): Promise<void> {
  if (sinEscenas()) guion.demosTerminadas(pasos)
  else await correrDemos(pasos, { enEscena })
}

function entrarEscenario({ id, demos }: Nivel): void {
  const pasos = demos.flatMap(d => leerPaso(d) ?? []).filter(p => p.st === undefined || p.st === id)
  const { din } = E
  const ahora = pasos.filter(p => !p.t)
  if (ahora.length) void contar(ahora)
  // After the frame in which its time comes: what that one still draws would lie over the scene.
  for (const p of pasos) if (p.t) din?.agenda(p.t, () => queueMicrotask(() => void contar([p])))
}

/** A stage that only shows scenes plays them, and answers where they lead. */
async function transito(st: string, entrada: Entrada): Promise<string | null> {
  const cadena = (await cargarCadenas())?.entrada_cadena.get(st)
  if (!cadena) return null
  pantallaCarga.ocultar()
  await contar(cadena.pasos)
  pantallaCarga.mostrar()
  const { escenarios } = await leerIndice()
  const destino = escenarios.find(e => e.id === cadena.destino && e.jugable)
  if (destino) entrada.via = st
  return destino?.id ?? null
}

/** Scenes on the way out by an exit: they play behind the closed curtain, before the next stage loads. */
async function alSalir(zona: number, entrada: Entrada): Promise<void> {
  const salidas = (await cargarCadenas())?.salidas.get(E.nivel?.id ?? '')
  const s = salidas?.find(x => x.zona === zona)
  if (!s) return
  entrada.via = s.via
  await contar(s.pasos)
}

/** What a headset's button cuts short: of the title's demonstration all of it, or the next scene would begin. */
const ESCENA = {
  saltear(): void {
    if (E.titulo?.demoAtraccion) E.titulo.boton('start')
    else demo.saltear()
  },
}

/** Once, when the page starts. */
export function conectarDemo(): void {
  E.demo = demo
  conectarCineVR()
  guion.op.demo = async (sector, { st }) => {
    if (sinEscenas()) return
    // The entry script asks while the stage is still loading.
    await E.cargaNivel
    if (E.nivel?.id === st) await correrDemos([{ st, demo: sector }], { enEscena })
  }
  ganchosCarga.transito = transito
  guionSalidas.escenas = alSalir
  ponerComponente('escenas', { empezar: entrarEscenario, soltar: () => corredor.parar() })
  TOMAN.escena = dtReal => {
    if (!hayEscena()) return false
    if (hayRadioCadena()) salirDeEscena(demo)
    if (dibujarRadioCadena(dtReal)) return true
    E.paneles?.marcarCine(ESCENA)
    // The cinema in the headset shows the whole frame, with its bars.
    demo.encuadre = enVR() ? 'juego' : 'auto'
    demo.update(Math.min(dtReal, 0.1))
    actualizarTintes()
    if (!dibujarCineInmersivo(demo, dtReal) && !E.paneles?.dibujarCine(R, cam, demo))
      dibujarDemo(demo, dtReal)
    return true
  }
}

// A scene's course: it starts, runs frame by frame, pauses, is cut, ends and is unloaded.
import { SkinnedMesh, type Vector3 } from 'three'
import { nuevoSuelo } from '../comun/suelos'
import { FPS, limitar } from '../comun/unidades'
import type { GuardiaMovil } from '../dinamicos'
import type { Demo } from './demo'
import { fundidoFinal } from './efectos'
import { alMirar } from './entrada'
import { empezarAudio, pausarAudio, seguirAudio, soltarAudio, tAudio } from './reloj_audio'
import type { FinDemo, OpcionesReproducir } from './tipos'

/** Seconds in which a cut darkens the picture: 8 of 256 with every frame. */
export const CORTE = 256 / 8 / FPS
/** From here on the picture is black. */
const NEGRO = 0.99
/** Seconds: the sound's end may come a little early, and is waited for no longer than this after the last frame. */
const CASI = 0.02
const ESPERA = 1.5

export function reproducir(demo: Demo, { alTerminar, sinAudio = false }: OpcionesReproducir): void {
  if (!demo.datos || !demo.grupo) throw new Error('demo: llamá a preparar() antes')
  demo._funcion++
  demo._alTerminar = alTerminar ?? null
  demo.activa = true
  demo.pausada = false
  demo.tiempo = 0
  demo.cuadro = 0
  demo._ultimoPaso = 0
  demo._salida = null
  demo._reiniciarEfectos()
  demo.grupo.visible = true
  demo.estado = 'reproduciendo'
  empezarAudio(demo, sinAudio)
  demo._engancharEntrada(true)
  demo._mostrarAyuda()
  demo.update(0)
}

/** Steps the effects of every frame up to `c` that hasn't had its turn. */
function pasar(demo: Demo, c: number): void {
  while (demo._ultimoPaso < c) demo._pasoCuadro(++demo._ultimoPaso)
}

/** Nothing is left to be heard after the last frame. */
function callado(demo: Demo): boolean {
  const a = demo._audio
  if (!demo._conAudio || !a || a.ended) return true
  return demo.tiempo >= tAudio(demo, a.duration) - CASI || demo.tiempo > demo.n / FPS + ESPERA
}

/** What sky and snow are told: the camera is where the player would be. */
const AMBIENTE = { jugador: null as Vector3 | null, guardias: [] as GuardiaMovil[], vivo: () => false }

export function update(demo: Demo, dt: number): void {
  if (!demo.activa || !demo.datos) return
  const { _salida: salida, n } = demo
  if (salida) {
    salida.t += dt
    demo._dibujarOverlay(demo.tiempo)
    if (salida.t >= salida.dur) terminar(demo, true)
    return
  }
  // He may have put a headset on meanwhile: for that the page tells nothing.
  if (demo._pausaPagina) alMirar(demo)
  demo._leerPad()
  // The pad may just have cut it.
  const quieta = demo.pausada || demo._salida !== null
  if (!quieta) demo._avanzarReloj(dt)
  // Thirtieths of a second don't add up exactly.
  const c = Math.floor(demo.tiempo * FPS + 1e-6) + 1
  const fin = c > n && !quieta && callado(demo)
  const cuadro = Math.min(c, n)
  pasar(demo, cuadro)
  demo.aplicarCuadro(cuadro)
  AMBIENTE.jugador = demo.camara.position
  demo._din?.update(dt, AMBIENTE)
  demo._dibujarOverlay(demo.tiempo)
  if (fin) terminar(demo, false)
}

export function saltear(demo: Demo): void {
  if (!demo.activa || demo._salida) return
  pausarAudio(demo)
  demo._salida = { t: 0, dur: CORTE }
  demo.estado = 'saliendo'
}

function terminar(demo: Demo, salteada: boolean): void {
  const { _alTerminar: alTerminar } = demo
  demo._alTerminar = null
  const fin: FinDemo = { salteada, negro: salteada || fundidoFinal(demo._fundidos) >= NEGRO }
  demo.detener()
  alTerminar?.(fin)
}

export function pausar(demo: Demo, si: boolean): void {
  if (!demo.activa || demo._salida) return
  // Whoever says so now, the page's return no longer decides.
  demo._pausaPagina = false
  demo.pausada = si
  if (!demo._conAudio) return
  if (si) pausarAudio(demo)
  else void seguirAudio(demo)
}

export function irA(demo: Demo, cuadro: number): void {
  if (!demo.datos || !demo.grupo) throw new Error('demo: llamá a preparar() antes')
  pausarAudio(demo)
  demo._funcion++
  demo._conAudio = false
  demo._audioPendiente = false
  demo._salida = null
  demo.grupo.visible = true
  demo.activa = true
  demo.pausada = true
  demo.estado = 'reproduciendo'
  const c = limitar(Math.round(cuadro), 1, demo.n)
  demo._reiniciarEfectos()
  demo._ultimoPaso = 0
  pasar(demo, c)
  demo.tiempo = (c - 1) / FPS
  demo.aplicarCuadro(c)
  demo._dibujarOverlay(demo.tiempo + 0.5 / FPS)
}

export function detener(demo: Demo): void {
  const { _alTerminar: alTerminar } = demo
  demo._alTerminar = null
  demo._funcion++
  pausarAudio(demo)
  demo._conAudio = false
  demo._audioPendiente = false
  demo.activa = false
  demo.pausada = false
  demo._salida = null
  if (demo.estado !== 'vacia') demo.estado = demo.info ? 'lista' : 'vacia'
  if (demo.grupo) demo.grupo.visible = false
  demo._engancharEntrada(false)
  demo._reiniciarEfectos()
  demo._limpiarOverlay()
  // Stopped from outside: whoever waits for its end must not wait for ever.
  alTerminar?.({ salteada: true, negro: false })
}

export function destruir(demo: Demo): void {
  demo._pedido++
  demo.detener()
  soltarAudio(demo)
  demo.grupo?.removeFromParent()
  // Every copy of a character has bones of its own, and they lie in a texture.
  demo.grupo?.traverse(o => {
    if (o instanceof SkinnedMesh) o.skeleton.dispose()
  })
  demo._din?.destruir()
  demo._din = null
  demo._pisos = nuevoSuelo()
  demo._porCuadro = []
  demo.modelos = []
  demo.subtitulos = []
  demo.datos = null
  demo.info = null
  demo.n = 0
  demo.stride = 0
  demo.grupo = null
  demo.escena = null
  demo.propia = null
  demo.aguaNivel = null
  demo.progreso = 0
  demo.estado = 'vacia'
}

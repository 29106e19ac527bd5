// The mode's effects and voices.
import { alGesto, estrenar, SILENCIO } from '../comun/estreno'
import { decir } from '../idioma'
import { sonido } from '../sonido'
import type { Cendral } from './cendral'
import type { Mision } from './reglas'

type SonidoMision = NonNullable<Mision['sonido']>

/** Loudness of effects for which nobody says one. */
const LLENO = 0x3f
const VOZ = 0.9

export function sonar(c: Cendral, id: number | null | undefined, vol = LLENO): void {
  if (id !== null && id !== undefined) c.ctx.sonido?.se(id, 0, vol)
}

/** The file of a voice: a mission's own table first. */
const archivoDe = (c: Cendral, id: string): string | undefined =>
  (c.vr?.disco ? c.vocesDisco.get(id) : undefined) ?? c.datosMenu?.voces.get(id)

/** All voices share it: phones refuse an element that no touch has started. */
let elemento: HTMLAudioElement | null = null
let estrenado = false

alGesto(() => {
  if (estrenado) return
  estrenado = true
  elemento ??= new Audio()
  const a = elemento
  // The same touch may have begun a voice.
  void estrenar(a, a.paused, () => a.src !== SILENCIO).then(si => {
    estrenado = si
  })
})

/** One voice at a time, with its words below. What can't be heard never holds anything up. */
export function reproducirVoz(c: Cendral, id: string | null): void {
  const dicho = id && c.datosMenu?.dichos.get(id)
  if (dicho) c.avisar(decir(dicho))
  const archivo = id && archivoDe(c, id)
  if (!archivo) return
  elemento ??= new Audio()
  const voz = elemento
  voz.pause()
  voz.src = c.base + archivo
  // Phones ignore the volume: an element that must be silent has to be told so.
  voz.muted = !(sonido.volumen > 0)
  voz.volume = voz.muted ? 0 : VOZ
  sonido.monoElemento(voz)
  sonido.hablarElemento(voz)
  c.voz = voz
  c.ultimaVoz = id
}

const CANCIONES: [number, number] = [2, 2]
const CARPETA = '../../vr/disco/sonido/'

/** A mission may bring its own music and effects. */
export function sonidoDisco(c: Cendral, { sgq, bancos, qtn, canciones }: SonidoMision): void {
  const s = c.ctx.sonido
  if (!s) return
  const clave = `cend:${sgq}${bancos.join(',')}`
  s.tabla ??= {}
  s.tabla[clave] = {
    bancos: bancos.map(b => CARPETA + b),
    sgq: CARPETA + sgq,
    ...(qtn !== undefined && { qtn: CARPETA + qtn }),
    canciones: canciones ?? CANCIONES,
  }
  s.cargarEscenario(clave).catch(() => {})
}

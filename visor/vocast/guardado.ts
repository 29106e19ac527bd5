// The page on which a call offers to save. The session may put its own screens in its place.
import { dosCifras } from '../comun/cifras'
import { enDisco, guardarDuradero } from '../comun/duradero'
import { esRegistro, numero, type Registro, texto } from '../comun/leer'
import { leerJson } from '../comun/preferencias'
import { mensajeDe, registrarError } from '../comun/registro'
import type { RGB } from '../letras'
import { lienzoArea } from '../letras'
import { type LecturaPad, nombreDeBoton, P } from './botones'
import { SE, SE_GUARDADO, SE_SIN_GUARDAR } from './sonidos'
import type { RegistroRadio } from './tipos'
import { BASE, ELEGIDA, PANEL, PANEL2 } from './trazo'
import type { Vocast } from './vocast'

/** What the page shows of a stored game. */
interface Ranura {
  area: string
  areaIdx: number
  /** Local date and time. */
  fecha: string
}

/**
 * `iniciarGuardado` builds it, `pasoGuardado` moves it on once a tick and `dibujarGuardado` reads
 * it. `escribe` and a `fase` other than 0 both shut out the choice of a slot.
 */
export interface PaginaGuardado {
  area: string
  areaIdx: number
  sel: number
  /** 0 choosing, 1 saved, 2 failed, and ticks since. */
  fase: 0 | 1 | 2
  t: number
  /** The record is on its way to the disk. */
  escribe: boolean
  partidas: readonly (Ranura | null)[]
  /** Names of areas in the player's language: "area", and each slot's as s0 and, when chosen, S0. */
  lienzos: Map<string, HTMLCanvasElement>
  /** The session's screens are at work; `listo` once they are done. */
  externo: boolean
  listo: boolean
}

const RANURAS = 3
/**
 * Slots count from 0 here but from 1 on the screen: the one shown as 1 lies under
 * `qvr_vocast_save_0`. With another prefix, games already stored would no longer be found.
 */
const clave = (n: number) => `qvr_vocast_save_${n}`
const SIN_LUGAR = 'NO PLACE'
const BLANCO: RGB = [255, 255, 255]
/** As the small letters beside them. */
const VERDE: RGB = [68, 105, 90]
/** Ticks that the result shows, and after how many a button may end it. */
const MUESTRA = 45
const MUESTRA_MIN = 8

/** The stored games as they are; null for an empty or unreadable slot. */
export function partidas(): (Registro | null)[] {
  return Array.from({ length: RANURAS }, (_, n) => {
    const d = leerJson(clave(n))
    return esRegistro(d) ? d : null
  })
}

/**
 * An empty slot stays null instead of being dropped, so the index in the list remains the slot's
 * number.
 */
const ranuras = (): (Ranura | null)[] =>
  partidas().map(
    d => d && { area: texto(d.area), areaIdx: numero(d.areaIdx), fecha: fechaLocal(texto(d.fecha)) },
  )

function fechaLocal(iso: string): string {
  const d = new Date(iso)
  // A date that can't be parsed gives NaN in every part; the slot then shows no date rather than
  // "NaN-NaN-NaN".
  if (Number.isNaN(d.getTime())) return ''
  const dia = `${d.getFullYear()}-${dosCifras(d.getMonth() + 1)}-${dosCifras(d.getDate())}`
  return `${dia} ${dosCifras(d.getHours())}:${dosCifras(d.getMinutes())}`
}

export function iniciarGuardado(v: Vocast): void {
  // Names come in pairs, so area 3 takes entry 4. Area 0, a missing entry and an empty name all
  // end as `SIN_LUGAR`.
  const { area, nombres } = v.cs.guardar ?? { area: 0, nombres: [] }
  const g: PaginaGuardado = {
    area: (area > 0 && nombres[(area - 1) * 2]) || SIN_LUGAR,
    areaIdx: area,
    sel: 0,
    fase: 0,
    t: 0,
    escribe: false,
    partidas: ranuras(),
    lienzos: new Map(),
    externo: false,
    listo: false,
  }
  // The page stands before its name pictures are there: `nombrar` fills `lienzos` later, and until
  // then the drawing falls back on plain text.
  v.guardado = g
  void nombrar(g, 'area', area, BLANCO)
  nombrarRanuras(g)
}

/**
 * Without a picture the old entry must go, or a slot that was just overwritten would keep showing
 * its former area.
 */
async function nombrar(g: PaginaGuardado, donde: string, area: number, color: RGB): Promise<void> {
  const lienzo = await lienzoArea(area, color)
  if (lienzo) g.lienzos.set(donde, lienzo)
  else g.lienzos.delete(donde)
}

/**
 * Both colours are made ahead, so moving the selection only swaps the key, `s1` for `S1`, and
 * waits for nothing.
 */
function nombrarRanuras(g: PaginaGuardado): void {
  g.partidas.forEach((p, n) => {
    void nombrar(g, `s${n}`, p?.areaIdx ?? 0, VERDE)
    void nombrar(g, `S${n}`, p?.areaIdx ?? 0, BLANCO)
  })
}

function escribir(v: Vocast, g: PaginaGuardado): boolean {
  const { vars, memoria, st } = v.guion
  const propio: RegistroRadio = {
    version: 1,
    fecha: new Date().toISOString(),
    area: g.area,
    areaIdx: g.areaIdx,
    st,
    vars: vars.exportar(),
    memoria: memoria.lista,
    freq: v.freq,
  }
  let datos: unknown = propio
  try {
    const otro = v.op.alGuardar?.(propio)
    // `typeof null` is 'object' too, hence the second test. With any other answer, or when the
    // hook throws, the radio's own record is written.
    if (typeof otro === 'object' && otro !== null) datos = otro
  } catch (e) {
    registrarError('vocast', `save: ${mensajeDe(e)}`)
  }
  return guardarDuradero(clave(g.sel), JSON.stringify(datos))
}

/**
 * `t` starts again so that `MUESTRA` and `MUESTRA_MIN` count from the result, not from the opening
 * of the page.
 */
function decir(v: Vocast, g: PaginaGuardado, hecho: boolean): void {
  g.escribe = false
  g.fase = hecho ? 1 : 2
  g.t = 0
  v.se(hecho ? SE_GUARDADO : SE_SIN_GUARDAR)
}

/**
 * Answers true once the page is done: cancelled, or its result shown long enough.
 */
export function pasoGuardado(v: Vocast, { press }: LecturaPad): boolean {
  const { guardado: g } = v
  if (!g) return true
  g.t++
  if (g.escribe) return false
  // Ends by itself on tick 46, or from tick 9 on with a button; the press that saved can't also
  // dismiss the result.
  if (g.fase) return g.t > MUESTRA || (g.t > MUESTRA_MIN && (press & (P.CIRCLE | P.CROSS)) !== 0)
  if (press & (P.UP | P.DOWN)) {
    // Up adds 2 instead of taking 1 away, as the remainder of a negative number would be negative:
    // from slot 0, (0 + 2) % 3 gives 2.
    g.sel = (g.sel + (press & P.UP ? RANURAS - 1 : 1)) % RANURAS
    v.se(SE.CURSOR)
  }
  if (press & P.CIRCLE) {
    const hecho = escribir(v, g)
    // Read back from the store, so the slot shows what is really kept there, also after a failure.
    g.partidas = ranuras()
    nombrarRanuras(g)
    g.escribe = hecho
    if (hecho) void enDisco(clave(g.sel)).then(() => decir(v, g, true))
    else decir(v, g, false)
  } else if (press & P.CROSS) {
    v.se(SE.CANCEL)
    return true
  }
  return false
}

const RESULTADO = ['', 'SAVE COMPLETE', 'SAVE FAILED'] as const

export function dibujarGuardado(v: Vocast, x: CanvasRenderingContext2D): void {
  const { guardado: g } = v
  x.fillStyle = '#000'
  x.fillRect(0, 0, x.canvas.width, x.canvas.height)
  if (!g) return
  v.textoGrande(x, 160, 24, 'SAVE DATA', 'base', 2)
  const area = g.lienzos.get('area')
  if (area) x.drawImage(area, 160 - (area.width >> 1), 38)
  else v.textoChico(x, 160, 42, g.area.toUpperCase(), 'blanco', 2)
  for (let n = 0; n < RANURAS; n++) ranura(v, x, g, n)
  if (g.fase) v.textoChico(x, 160, 176, RESULTADO[g.fase], 'blanco', 2)
  else if (v.tiempo % 64 < 52) {
    const [si, no] = [nombreDeBoton(v, 'circulo'), nombreDeBoton(v, 'cruz')]
    v.textoChico(x, 160, 176, `SELECT SLOT    ${si} SAVE    ${no} CANCEL`, 'base', 2)
  }
}

function ranura(v: Vocast, x: CanvasRenderingContext2D, g: PaginaGuardado, n: number): void {
  // The tops are 62, 96 and 130; the last box ends at 156, clear of the line of text at 176.
  const y = 62 + 34 * n
  const elegida = n === g.sel
  x.fillStyle = elegida ? PANEL2 : PANEL
  x.fillRect(40, y, 240, 26)
  x.strokeStyle = elegida ? ELEGIDA : BASE
  // The half pixel puts a thin stroke on whole pixels, and 239 by 25 keeps it inside the filled
  // box.
  x.strokeRect(40.5, y + 0.5, 239, 25)
  v.textoGrande(x, 50, y + 10, String(n + 1))
  const p = g.partidas[n]
  if (!p) {
    v.textoChico(x, 70, y + 10, 'NO DATA')
    return
  }
  const lienzo = g.lienzos.get(`${elegida ? 'S' : 's'}${n}`)
  if (lienzo) x.drawImage(lienzo, 70, y + 1)
  else v.textoChico(x, 70, y + 6, p.area.toUpperCase().slice(0, 24), elegida ? 'blanco' : 'base')
  v.textoChico(x, 70, y + 15, p.fecha)
}

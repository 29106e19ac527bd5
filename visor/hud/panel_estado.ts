// The panel that takes the radar's place in an alert, an evasion or under jamming: banner, console, count.

import { type Animacion, MODO_RADAR } from './animacion'
import type { Indices, Tinte } from './atlas'
import { SIN_TINTE } from './atlas'
import { FONDO_NORMAL } from './radar'
import { c15, MEZCLA, type Raster } from './raster'

/** Only background and interference: what the green sweep pushes out. */
export const PANEL_BARRIDO = 4

type Zona = readonly [x: number, y: number, w: number, h: number]

interface Estilo {
  fondo: Tinte
  texto: Tinte
  simbolo: Zona
  cartel: Zona
  /** Colour tables of the ten digits: lit and unlit segments. */
  digitos: readonly Uint16Array[]
}

/** Places in the radar atlas. */
const RAYAS: Zona = [60, 19, 36, 3]
const DIGITO: Zona = [0, 26, 10, 16]
const CONSOLA = { x: 68, y: 22, w: 28, filas: 16 }

/** Lit segments of 0..9; bit n is segment n, painted with index n + 1. */
export const DIGITO7 = [0x77, 0x24, 0x5d, 0x6d, 0x2e, 0x6b, 0x7b, 0x25, 0x7f, 0x6f]
const APAGADO = c15(3, 1, 0)

const clutDigitos = (luz: number) =>
  DIGITO7.map(mascara => {
    const t = new Uint16Array(16)
    for (let s = 0; s < 7; s++) t[s + 1] = (mascara >> s) & 1 ? luz : APAGADO
    return t
  })

/** All sprites but the digits are ink of one grey: the tint is the colour that they take away. */
const CLUT_RADAR = new Uint16Array(16)
CLUT_RADAR[15] = c15(16, 16, 16)

const ESTILOS: Record<number, Estilo> = {
  [MODO_RADAR.alerta]: {
    fondo: [222, 0, 0],
    texto: [137, 37, 24],
    simbolo: [0, 0, 28, 12],
    cartel: [0, 12, 44, 7],
    digitos: clutDigitos(c15(17, 4, 3)),
  },
  [MODO_RADAR.evasion]: {
    fondo: [110, 110, 0],
    texto: [137, 71, 24],
    simbolo: [28, 0, 28, 12],
    cartel: [0, 19, 58, 7],
    digitos: clutDigitos(c15(17, 8, 3)),
  },
  [MODO_RADAR.jamming]: {
    fondo: [0, 160, 72],
    texto: [24, 137, 51],
    simbolo: [10, 26, 58, 12],
    cartel: [10, 38, 58, 7],
    digitos: [],
  },
}

const color: [number, number, number] = [0, 0, 0]

function interferencia(R: Raster, fondo: Tinte, semilla: number): void {
  let v = semilla >>> 0
  for (let i = 0; i < R.h; i += 4 + ((v >>> 24) & 7), v = ((v >>> 7) | (v << 25)) >>> 0) {
    const x0 = (v % 138) - 69
    const x1 = x0 + (Math.floor(v / 256) % 69) + 8
    R.linea(x0 + 34, i, x1 + 34, i, fondo, MEZCLA.media)
  }
}

/** `nivel` is what the count shows: 0..256 for 00.00 to 99.99. */
export function panelEstado(R: Raster, T: Indices, an: Animacion, modo: number, nivel: number): void {
  const e = ESTILOS[modo]
  const fondo = e?.fondo ?? FONDO_NORMAL
  R.rect(0, 0, R.w, R.h, fondo, MEZCLA.media)
  interferencia(R, fondo, an.semilla)
  if (!e) return
  const t = an.f % 16
  for (const n of [0, 1, 2] as const) color[n] = t < 8 ? Math.trunc(e.texto[n] * (1 - t / 8)) : e.texto[n]
  titulo(R, T, e.cartel, 1)
  titulo(R, T, RAYAS, 8)
  if (modo === MODO_RADAR.jamming) {
    sprite(R, T, e.simbolo, 6, 14, e.texto)
    consolaLarga(R, T, an, e.texto)
    return
  }
  sprite(R, T, e.simbolo, 9, 14, e.texto)
  R.rect(7, 29, 55, 1, e.texto, MEZCLA.resta)
  R.rect(7, 50, 55, 1, e.texto, MEZCLA.resta)
  R.rect(33, 46, 3, 2, e.texto, MEZCLA.resta)
  const valor = Math.trunc(((nivel === 255 ? 256 : nivel) * 9999) / 256)
  cifra(R, T, e, Math.trunc(valor / 1000) % 10, 9)
  cifra(R, T, e, Math.trunc(valor / 100) % 10, 21)
  cifra(R, T, e, Math.trunc(valor / 10) % 10, 38)
  cifra(R, T, e, valor % 10, 50)
  consolaCorta(R, T, an, e.texto)
}

function sprite(R: Raster, T: Indices, z: Zona, X: number, Y: number, tinte: Tinte): void {
  R.sprite(T, z[0], z[1], z[2], z[3], X, Y, CLUT_RADAR, tinte, MEZCLA.resta)
}

/** A centred strip; the rest of its rows is filled with the same blinking colour. */
function titulo(R: Raster, T: Indices, z: Zona, y: number): void {
  const x = Math.trunc(-z[2] / 2) + 34
  sprite(R, T, z, x, y, color)
  R.rect(0, y, x, z[3], color, MEZCLA.resta)
  R.rect(x + z[2], y, R.w - x - z[2], z[3], color, MEZCLA.resta)
}

function cifra(R: Raster, T: Indices, e: Estilo, n: number, x: number): void {
  const clut = e.digitos[n]
  if (clut) R.sprite(T, DIGITO[0], DIGITO[1], DIGITO[2], DIGITO[3], x, 32, clut, SIN_TINTE, MEZCLA.resta)
}

/** One row of console text, `ancho` texels of it. */
function renglon(R: Raster, T: Indices, fila: number, ancho: number, X: number, Y: number, tinte: Tinte) {
  const v = ((fila % CONSOLA.filas) + CONSOLA.filas) % CONSOLA.filas
  R.sprite(T, CONSOLA.x, CONSOLA.y + v, ancho, 1, X, Y, CLUT_RADAR, tinte, MEZCLA.resta)
}

function consolaCorta(R: Raster, T: Indices, { cons }: Animacion, tinte: Tinte): void {
  const h = Math.min(cons.y, 5)
  const y0 = 14 + 2 * h
  renglon(R, T, cons.y, cons.x, 38, y0, tinte)
  for (let i = 1; i <= h; i++) renglon(R, T, cons.y - i, 24, 38, y0 - 2 * i, tinte)
}

/** Twice as wide: two halves of text side by side. */
function consolaLarga(R: Raster, T: Indices, { cons }: Animacion, tinte: Tinte): void {
  const { w } = CONSOLA
  const n = Math.min(cons.y, 7)
  const y0 = 2 * n + 30
  renglon(R, T, cons.y, Math.min(cons.x, w), 6, y0, tinte)
  if (cons.x > w) renglon(R, T, cons.y + 3, cons.x - w, 34, y0, tinte)
  for (let i = 1; i <= n; i++) {
    renglon(R, T, cons.y - i, w, 6, y0 - 2 * i, tinte)
    renglon(R, T, cons.y - i + 3, w, 34, y0 - 2 * i, tinte)
  }
}

// The modern light of a stage, and the comparison with the console's.

import { ajustes, EXPOSICION_NEUTRA } from '../../ajustes_imagen'
import { ponerExposicion } from '../../antiparras_vr'
import { Comparador, type Lado } from '../../comparador'
import { conSiNo, decir, type Frase } from '../../idioma'
import { LuzModerna } from '../../luz_moderna'
import { aviso } from '../avisos'
import { DIBUJAN } from '../dibujo'
import { cam, enVR, luzDireccion, R, rig, scene, TACTIL } from '../escena_base'
import { E } from '../estado'
import { OPCIONES, rotularMenu } from '../menu_lateral'
import { actualizarTintes, alCambiarLuz, luzModerna, prestarLuz, vestir } from '../nivel/materiales'
import { PASOS, ponerComponente } from '../orden'
import { registrarEnPagina } from '../registro_pagina'

const luz = new LuzModerna({ escena: scene, sol: luzDireccion, tactil: TACTIL })
luzModerna.malla = o => luz.malla(o)
luzModerna.activar = nivel => luz.activar(nivel)
PASOS.escenario.luz = (_dt, dtReal) => luz.actualizar(dtReal, rig.position, E.luzOriginal ? null : E.luzNivel)

/** The stage whose lit shaders are all there: a new corner of it must not wait for one. */
let compilado: typeof E.nivel = null
alCambiarLuz.push(() => {
  if (E.luzOriginal || compilado === E.nivel) return
  compilado = E.nivel
  // Loading compiles what it needs itself, once everything stands.
  if (!E.cargaNivel) R.compile(scene, cam)
})

// ---------------------------------------------------------------- comparison

export const comparador = new Comparador()

const AVISOS: Record<Lado, Frase> = {
  original: { en: 'ORIGINAL (CONSOLE LIGHT)', es: 'ORIGINAL (LUZ DE LA CONSOLA)' },
  mejorado: { en: 'ENHANCED (MODERN LIGHT AND SETTINGS)', es: 'MEJORADO (LUZ MODERNA Y AJUSTES)' },
}

/** Between two frames the scene wears the modern materials. */
function ladoComparador(lado: Lado | null): void {
  const original = lado === 'original'
  ponerExposicion(R, original ? EXPOSICION_NEUTRA : ajustes.exposicion)
  if (original === E.luzOriginal) return
  E.luzOriginal = original
  vestir(scene)
  for (const fn of alCambiarLuz) fn()
  actualizarTintes()
}

let devolverLuz: (() => void) | null = null

/** While two lights are compared the modern one is on. */
function luzParaComparar(si: boolean): void {
  if (devolverLuz) {
    ladoComparador(null)
    devolverLuz()
  }
  devolverLuz = si ? prestarLuz(false) : null
  rotularMenu()
}

export function alternarComparadorVR(): void {
  luzParaComparar(comparador.ponerAlterna())
}

comparador.alCambiar = luzParaComparar
comparador.alCambiarLado = lado => aviso(decir(AVISOS[lado]))

DIBUJAN.comparador = dt => {
  if (comparador.activo && !enVR()) {
    comparador.dibujar(R, scene, cam, ladoComparador)
    return true
  }
  if (comparador.alterna) ladoComparador(comparador.alternar(dt))
  return false
}

registrarEnPagina('comparador', () => comparador)

function dejarTurnos(): void {
  if (comparador.alterna) alternarComparadorVR()
}
// The comparison ends with its stage, and the headset's with the headset.
R.xr.addEventListener('sessionend', dejarTurnos)
ponerComponente('luz', {
  soltar(): void {
    comparador.poner(false)
    dejarTurnos()
  },
})

/** Once, before the menu takes its rows. */
export function conectarLuz(): void {
  OPCIONES.push({
    id: 'opt-comparar',
    rotulo: () => conSiNo({ en: 'Compare both lights', es: 'Comparar consola y moderna' }, comparador.activo),
    alPulsar: () => comparador.poner(),
  })
}

// What each state of the title does in a tick, and what happens when it is entered.
import { CODIGO } from '../comun/codigos_sonido'
import { guardarTodas } from '../comun/guardadas'
import { mensajeDe, registrarError } from '../comun/registro'
import { ENTRADA } from './arte'
import type { EntradaMenu } from './entradas'
import { abrirExtra, cuadroExtra } from './extras'
import { refrescarCompartidas } from './opciones'
import { ABRE, CIERRA } from './panel'
import type { Estado } from './tipos'
import type { Titulo } from './titulo'

/** Ticks: a splash screen's end and where its fading begins; black; waiting for the demonstration; fades. */
export const DURA = { logo: 103, logoSale: 82, negro: 15, quieto: 1000, fundido: 96, modo: 8, saliendo: 20 }
/** Half of the entry animation: landscape and lights. */
const ANTES_DEL_NOMBRE = ENTRADA / 2
const SE = { PRESENTA: 125, ABRE: 125, ELIGE: 102 } as const

const confirma = (t: Titulo): boolean => t.pulsado('start', 'o') !== null || t.tomarToque() !== null
/**
 * Looks at the queue without taking anything from it, unlike `confirma`.
 */
const algo = (t: Titulo): boolean => t.pulsadas.length > 0

/** The start prompt, with the picture complete. */
function alAviso(t: Titulo): void {
  // The state changes first: the entry step of `start` calls `hacerArte`, and what is completed
  // afterwards is that picture.
  t.ir('start')
  t.completarArte()
}
function alMenu(t: Titulo): void {
  t.ir('menu')
  t.completarArte()
}

/** Nobody is there: the show begins again. */
function inactividad(t: Titulo): void {
  if (t.quieto < DURA.quieto) return
  // Counting starts afresh, or the next state that watches for idleness would end at once.
  t.quieto = 0
  t.musica.parar(CODIGO.termina3s)
  t.ir('fundido')
}

/**
 * Serves both splash screens. A press jumps to tick 82, where the fade begins, so the light still
 * goes down until tick 103. `Math.max` keeps a press during the fade from starting it again. A
 * skipped screen leads straight to the prompt, passing over the second logo and the demonstration.
 */
function logo(t: Titulo): void {
  if (algo(t)) {
    t.f = Math.max(t.f, DURA.logoSale)
    t.salteado = true
  }
  if (t.f < DURA.logo) return
  if (t.salteado) alAviso(t)
  else if (t.estado === 'logo1') t.ir('logo2')
  else t.ir(t.alDemo ? 'demo' : 'negro')
}

/**
 * The demonstration is launched on the first tick; later ticks just wait for a press that cuts it
 * short.
 */
function demo(t: Titulo): void {
  if (t.f > 1) {
    if (!algo(t)) return
    t.cortarLaDemo()
    alAviso(t)
    return
  }
  try {
    const cortar = t.alDemo?.(cortada => {
      // The answer may come late, when the title is hidden or has moved on; it must not change the
      // state then.
      if (!t.visible || t.estado !== 'demo') return
      t.cortarDemo = null
      if (cortada) alAviso(t)
      else t.ir('entrada')
    })
    // It may be over already.
    if (t.estado === 'demo') t.cortarDemo = cortar ?? null
  } catch (e) {
    registrarError('título', `demo: ${mensajeDe(e)}`)
    t.ir('entrada')
  }
}

/**
 * Options and the submenu open inside the title, and the briefing loads as a hosted screen. Other
 * rows are remembered in `elegida` before leaving, which also keeps the wheel drawn during the
 * fade.
 */
function elegir(t: Titulo, e: EntradaMenu): void {
  t.se(SE.ELIGE)
  if (e.id === 'opciones' || e.id === 'special') {
    t.musica.parar(CODIGO.termina1s)
    t.ir(e.id === 'opciones' ? 'opc_abre' : 'esp_abre')
    return
  }
  t.musica.parar()
  if (e.id === 'briefing') abrirExtra(t, 'brf', 'menu')
  else {
    t.elegida = e
    t.ir('saliendo')
  }
}

/**
 * Makes the step of an opening panel: a sound on tick 1, then `luego` once `ABRE` ticks have
 * passed.
 */
const abrir = (luego: Estado) => (t: Titulo) => {
  if (t.f === 1) t.se(SE.ABRE)
  if (t.f >= ABRE) t.ir(luego)
}

export const PASOS: Readonly<Record<Estado, (t: Titulo) => void>> = {
  // Nothing happens in this state or the next until something outside this table changes it.
  cerrado() {},
  carga() {},
  tocar(t) {
    // The name comes with its music.
    if (t.arte) t.arte.g = Math.min(t.arte.g, ANTES_DEL_NOMBRE)
    if (algo(t)) t.ir(t.primeraPantalla())
  },
  modo(t) {
    if (t.modo.cuadro()) t.ir('modo_sale')
  },
  modo_sale(t) {
    if (t.f >= DURA.modo) t.ir(t.primeraPantalla())
  },
  logo1: logo,
  logo2: logo,
  negro(t) {
    if (algo(t)) alAviso(t)
    else if (t.f >= DURA.negro) t.ir('entrada')
  },
  demo,
  entrada(t) {
    if (confirma(t)) alAviso(t)
    else if (t.f >= ENTRADA) t.ir('start')
    else inactividad(t)
  },
  start(t) {
    if (confirma(t)) t.ir('menu')
    else inactividad(t)
  },
  // `rueda.cuadro` answers an entry, `atras` or nothing; idleness is checked just in the last
  // case.
  menu(t) {
    const e = t.rueda.cuadro(t)
    if (e === 'atras') t.ir('start')
    else if (e) elegir(t, e)
    else inactividad(t)
  },
  opc_abre: abrir('opciones'),
  opciones(t) {
    t.opciones.cuadro()
  },
  // The settings are refreshed and stored once, when the panel has finished closing, and then the
  // menu returns.
  opc_cierra(t) {
    if (t.f < CIERRA) return
    refrescarCompartidas(t.opc)
    guardarTodas(t.opc)
    alMenu(t)
  },
  esp_abre: abrir('especial'),
  // The row's id doubles as the key into `PANTALLAS`. A key without a module comes straight back
  // to this state.
  especial(t) {
    const id = t.especial.cuadro()
    if (id === 'salir') t.ir('esp_cierra')
    else if (id) abrirExtra(t, id, 'especial')
  },
  esp_cierra(t) {
    if (t.f >= CIERRA) alMenu(t)
  },
  // Waits without a step of its own: the loading started by `abrirExtra` moves on to `extra` or
  // back.
  extra_carga() {},
  extra: cuadroExtra,
  // A press during the fade brings the prompt back. Otherwise the light is 128 − 4 * 96 / 3 = 0 at
  // tick 96, so the first logo starts from black.
  fundido(t) {
    if (confirma(t)) alAviso(t)
    else if (t.f >= DURA.fundido) {
      t.musica.olvidar()
      t.ir('logo1')
    }
  },
  saliendo(t) {
    if (t.f >= DURA.saliendo) t.terminar()
  },
}

function conArte(t: Titulo): void {
  t.hacerArte()
  t.musica.empezar()
  t.pantalla = 'titulo'
}

/** A menu opens. Where the pointer came to rest before says nothing about it. */
function abrirMenu(t: Titulo, pantalla: Titulo['pantalla']): void {
  t.pantalla = pantalla
  t._hover()
}

/**
 * What is prepared on entering a state. States not listed need nothing.
 */
const AL_ENTRAR: Partial<Record<Estado, (t: Titulo) => void>> = {
  tocar: t => t.hacerArte(),
  // Dropping the picture ends the old show, and clearing `salteado` lets the new one run through
  // both logos.
  logo1(t) {
    t.arte = null
    t.salteado = false
    if (t.opc.sonido) t.se(SE.PRESENTA)
  },
  modo(t) {
    abrirMenu(t, 'modo')
    t.modo.abrir()
  },
  entrada: conArte,
  start: conArte,
  menu(t) {
    conArte(t)
    t.rueda.parar()
  },
  opc_abre(t) {
    abrirMenu(t, 'opciones')
    t.opciones.abrir()
  },
  esp_abre(t) {
    abrirMenu(t, 'especial')
    t.especial.sel = 0
    t.especial.armar(t.extras, t.hayFotos())
  },
  // Also reached when a hosted screen ends. The rows are built again, as the photos may have
  // changed, but `sel` is kept, whereas `esp_abre` starts at the first row.
  especial(t) {
    t.pantalla = 'especial'
    t.especial.armar(t.extras, t.hayFotos())
  },
  extra_carga(t) {
    t.pantalla = 'extra'
  },
  extra(t) {
    t.pantalla = 'extra'
  },
}

export const alEntrar = (t: Titulo, estado: Estado): void => AL_ENTRAR[estado]?.(t)

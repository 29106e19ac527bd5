// What the open radio does in each tick: the dial, the call, its end. One state, one row of `PASOS`.
import { ABXY, type LecturaPad, P, UDLR } from './botones'
import { olvidarLlamada } from './entrante'
import { MUSICA, SE } from './sonidos'
import { estadoNuevo } from './tarea'
import { ESTADO, PIDE, SIN_VOCES } from './tipos'
import type { Vocast } from './vocast'

/** Bits of the callback type. */
const SIN_ESTATICA = 0x10
const FUNDE_TODO = 0x20

/** Steps of the dial, and ticks until a held key repeats. */
const DIAL = 200
const REPITE = 10

/** Ticks after a call in which the dial takes no "call", and so many more after each press: who hurries through the
 * last lines would ring the same person again. */
const CALMA = { llamada: 24, apurado: 12 } as const

const SEÑAL_MAX = 9
const SEÑAL_MIN = 6
/** Ticks that a line waits for its subtitle after the voice has ended. */
const SIN_SUBTITULO = 30

export function paso(v: Vocast): void {
  v.tiempo++
  contarTimers(v)
  const pad = v.leerPad()
  if (!v.abierto) {
    v.pasoCerrado(false, pad)
    v.dibujarAviso()
    return
  }
  v.actualizarVoz()
  if (v.estado === ESTADO.cerrada && v.estadoVoz() !== 0) {
    v.cerrarDelTodo()
    return
  }
  fundir(v)
  v.estadoVocast(pad)
  v.dibujar()
}

function contarTimers(v: Vocast): void {
  for (let i = v.timers.length - 1; i >= 0; i--) {
    const t = v.timers[i]
    if (!t || --t.quedan > 0) continue
    v.timers.splice(i, 1)
    t.listo()
  }
}

function fundir(v: Vocast): void {
  v.fadeCount += v.fadeStep
  if (v.fadeCount > 0 && v.fadeCount < 255) return
  v.fadeCount = v.fadeCount <= 0 ? 0 : 255
  v.fadeStep = 0
}

type Paso = (v: Vocast, pad: LecturaPad) => void

const PASOS: Record<number, Paso | undefined> = {
  [ESTADO.abre]: v => {
    if (v.fadeStep === 0) v.estado = ESTADO.dial
  },
  [ESTADO.dial]: (v, pad) => {
    v.accion = 0
    if (v.entrante.freq) atender(v)
    else dial(v, pad)
  },
  [ESTADO.llama]: v => {
    v.cont--
    if (v.cont > 0 || !v.cargaLista()) return
    v.señal = 0
    v.arrancarTarea()
    v.cont = 16
    if (!(v.cb.tipo & SIN_ESTATICA)) v.se(SE.STATIC)
    v.estado = ESTADO.conecta
  },
  [ESTADO.conecta]: (v, pad) => {
    // A call without its file is over at once.
    if (v.cont > 0 && v.cs.llamada?.datos) conectar(v)
    else pedido(v, pad)
  },
  [ESTADO.linea]: (v, pad) => {
    if (pad.release & (UDLR | ABXY) && v.cont === 0) {
      v.despertarTarea(true)
      v.imprimir(null)
      v.estado = ESTADO.conecta
    }
    // What was held when the line came has to be let go first.
    v.cont = pad.status & v.cont ? pad.status : 0
  },
  [ESTADO.voz]: enVoz,
  [ESTADO.fin]: v => {
    if (!(v.cb.tipo & FUNDE_TODO)) v.cerrarCaras(true)
    v.estado = ESTADO.despues
    despues(v)
  },
  [ESTADO.despues]: despues,
  [ESTADO.nadie]: (v, pad) => {
    if (v.cont > 0) {
      if (--v.cont === 0) v.imprimir('NO RESPONSE')
    } else if (pad.press & (UDLR | ABXY)) v.estado = ESTADO.despues
  },
  [ESTADO.memoria]: (v, pad) => {
    if (pad.press & P.SELECT) {
      v.mem = null
      cerrar(v)
      return
    }
    const freq = v.pasoMemoria(pad)
    if (!freq) return
    v.mem = null
    v.estado = ESTADO.dial
    if (freq < 0) return
    v.freq = freq
    v.llamar()
  },
  [ESTADO.haciaGuardar]: v => {
    if (v.fadeCount < 255) return
    v.fadeCount = v.fadeStep = 0
    v.estado = ESTADO.guardar
  },
  [ESTADO.guardar]: (v, pad) => {
    if (!v.pasoGuardado(pad)) return
    v.fadeCount = 255
    v.fadeStep = -32
    v.estado = ESTADO.desdeGuardar
  },
  [ESTADO.desdeGuardar]: (v, pad) => {
    if (v.fadeCount > 0 || (pad.status && v.cruz <= APURA.charla)) return
    v.despertarTarea(true)
    v.estado = ESTADO.conecta
  },
  [ESTADO.pregunta]: (v, pad) => {
    if (!v.pasoPregunta(pad)) return
    v.despertarTarea(true)
    v.estado = ESTADO.conecta
  },
  [ESTADO.cierra]: v => {
    v.op.musica?.(MUSICA.vuelve)
    oscurecer(v)
  },
  [ESTADO.oscurece]: v => {
    if (v.fadeStep !== 0) return
    if (v.cb.tipo & FUNDE_TODO && v.cont === 0) v.cs = estadoNuevo()
    if (++v.cont >= 3) v.estado = ESTADO.cerrada
  },
}

export function estadoVocast(v: Vocast, pad: LecturaPad): void {
  v.cruz = EN_LLAMADA.has(v.estado) && pad.status & P.CROSS ? v.cruz + 1 : 0
  if (v.cruz > APURA.charla) apurar(v, pad)
  PASOS[v.estado]?.(v, pad)
}

// ---- The way out

/** Ticks for which cross is held until a call is hurried, and until one that doesn't load is given up. */
const APURA = { charla: 45, carga: 150 } as const

/** Here the call goes on when it is hurried; on its way into them, and round its save page, it takes its time. */
const HABLA: ReadonlySet<number> = new Set([ESTADO.conecta, ESTADO.linea, ESTADO.voz, ESTADO.pregunta])
const EN_LLAMADA: ReadonlySet<number> = new Set([
  ...HABLA,
  ESTADO.llama,
  ESTADO.haciaGuardar,
  ESTADO.guardar,
  ESTADO.desdeGuardar,
])

/** Whatever the call waits for, it goes on to its end, and sets all that it would have set. Questions get no answer. */
function apurar(v: Vocast, pad: LecturaPad): void {
  const { cs, estado } = v
  if (estado === ESTADO.guardar) pad.press |= P.CROSS
  else if (estado === ESTADO.llama && v.cruz > APURA.carga && !v.cargaLista()) v.estado = ESTADO.fin
  if (!HABLA.has(estado) || (estado === ESTADO.conecta && v.cont > 0)) return
  if (cs.estado === PIDE.pregunta) v.guion.vars.resultado = -1
  cs.flags |= SIN_VOCES
  cs.enBloque = false
  v.pararVoz()
  for (const t of v.timers) t.quedan = 0
  for (const p of v.pedidos) p.despertar = false
  v.imprimir(null)
  v.cont = 0
  v.estado = ESTADO.conecta
  if (v.sueño.seguir) v.despertarTarea(true)
}

function cerrar(v: Vocast): void {
  v.cont = 0
  v.estado = ESTADO.cierra
}

function oscurecer(v: Vocast): void {
  v.fadeStep = 16
  v.cont = 0
  v.estado = ESTADO.oscurece
}

/** Somebody called: he is put through at once. */
function atender(v: Vocast): void {
  const { freq, code, timer } = v.entrante
  v.cb = { tipo: timer > 0 ? 1 : (~timer << 4) | 2, freq }
  v.freq = freq
  void v.iniciarLlamada(freq, code)
  v.estado = ESTADO.llama
  olvidarLlamada(v)
}

// ---- Dial

function dial(v: Vocast, pad: LecturaPad): void {
  const { press, status } = pad
  if (v.calma > 0) v.calma--
  if (press & (P.SELECT | P.CROSS)) cerrar(v)
  else if (press & P.DOWN) {
    v.accion = 2
    v.abrirMemoria()
    v.estado = ESTADO.memoria
    v.se(SE.SELECT)
  } else if (press & (P.UP | P.CIRCLE)) {
    v.accion = 1
    if (v.calma > 0) v.calma = CALMA.apurado
    else v.llamar()
  } else if (status & (P.LEFT | P.RIGHT)) girar(v, status & P.LEFT ? -1 : 1)
  else v.repDir = v.repCont = 0
}

function girar(v: Vocast, dir: number): void {
  v.accion = dir < 0 ? 8 : 4
  if (v.repDir !== dir) {
    v.repDir = dir
    v.repCont = 0
  } else if (++v.repCont <= REPITE) return
  const min = v.frecuenciaMinima
  const max = min + DIAL - 1
  const freq = v.freq + dir
  v.freq = freq > max ? min : freq < min ? max : freq
  v.se(SE.TUNING)
}

export function llamar(v: Vocast): void {
  const { freq, guion, op } = v
  v.cont = 30
  v.se(SE.SEND)
  const code = guion.codigoDe(freq)
  const extra = code < 0 ? (op.llamadaExtra?.(freq, guion.st) ?? null) : null
  if (code < 0 && !extra) {
    op.sinRespuesta?.(freq)
    v.estado = ESTADO.nadie
    return
  }
  void v.iniciarLlamada(freq, extra ? (extra.code ?? 0) : code, extra)
  v.cb = { tipo: 0, freq }
  v.estado = ESTADO.llama
}

// ---- Call

function conectar(v: Vocast): void {
  if (v.cont === 8) {
    const yaMismo = (v.cb.tipo & SIN_ESTATICA) !== 0
    v.abrirCaras(yaMismo ? 10 : 1)
    if (yaMismo) v.fadeStep = -32
  }
  v.cont--
  v.señal = (16 - v.cont) >> 1
}

/** Carries out what the call's task asks for. */
function pedido(v: Vocast, pad: LecturaPad): void {
  const { cs } = v
  if (cs.estado === PIDE.linea) {
    if (cs.enBloque) {
      v.estado = ESTADO.voz
      cs.subtitulos = null
      v.cont = 0
    } else mostrarLinea(v, pad)
  } else if (cs.estado === PIDE.fin) {
    v.guion.memoria.marcar(v.cb.freq)
    v.estado = ESTADO.fin
  } else if (cs.estado === PIDE.guardar) {
    v.iniciarGuardado()
    v.fadeStep = 32
    v.estado = ESTADO.haciaGuardar
  } else if (cs.estado === PIDE.pregunta) {
    v.imprimir(null)
    v.estado = ESTADO.pregunta
  }
}

function mostrarLinea(v: Vocast, pad: LecturaPad): void {
  v.imprimir(v.cs.texto)
  v.estado = ESTADO.linea
  v.cont = pad.status
}

/** The voice sets the pace: a line shows while its subtitle would. */
function enVoz(v: Vocast, pad: LecturaPad): void {
  const { cs } = v
  if (v.tiempo % 4 === 0) temblar(v)
  if (!cs.enBloque) {
    v.estado = ESTADO.conecta
    return
  }
  const saltar = (pad.release & P.CROSS) !== 0
  if (saltar || v.voz?.falta) {
    v.señal = 8
    cs.enBloque = false
    if (saltar) {
      cs.flags |= SIN_VOCES
      v.pararVoz()
    }
    if (cs.estado === PIDE.linea) mostrarLinea(v, pad)
    else v.estado = ESTADO.conecta
    return
  }
  if (cs.estado === PIDE.fin) v.estado = ESTADO.fin
  else if (cs.estado === PIDE.linea) seguirSubtitulo(v)
}

function seguirSubtitulo(v: Vocast): void {
  const { cs } = v
  const sub = v.subActual()
  if (sub !== cs.subtitulos) {
    cs.subtitulos = sub
    cs.sinVoz = 0
    if (sub === null) pasarLinea(v)
    else v.imprimir(cs.texto)
  } else if (sub === null && v.estadoVoz() === -1 && ++cs.sinVoz > SIN_SUBTITULO) pasarLinea(v)
}

function pasarLinea(v: Vocast): void {
  v.cs.sinVoz = 0
  v.imprimir(null)
  v.despertarTarea(true)
}

function temblar(v: Vocast): void {
  if (Math.random() < 0.25) {
    if (v.señal < 7) v.señalDir = 1
  } else if (v.señal >= 7) v.señalDir = -1
  if (Math.random() < 0.125) v.señalDir = -v.señalDir
  v.señal = Math.min(SEÑAL_MAX, Math.max(SEÑAL_MIN, v.señal + v.señalDir))
}

function despues(v: Vocast): void {
  v.señal = 0
  if (v.cb.tipo & FUNDE_TODO) {
    v.imprimir(null)
    oscurecer(v)
  } else if (v.cs.llamada) {
    if (v.carasCerradas()) v.cs = estadoNuevo()
  } else {
    v.imprimir(null)
    v.calma = CALMA.llamada
    if ((v.cb.tipo & 15) === 2) cerrar(v)
    else v.estado = ESTADO.dial
  }
}

// A room is won: its time, the ranking, the progress, and what comes next.
import { CODIGO } from '../comun/codigos_sonido'
import { PALABRA } from '../comun/palabras'
import { ClearVR, HUD } from '../pantallas_vr'
import type { SucesoSala } from './camara_datos'
import type { Cendral } from './cendral'
import { H, MODO } from './constantes'
import { seAbre } from './menus'
import { CLAVE, guardarLS, leerSuperadas, SIN_MARCA } from './registros'
import type { Marca, OpcionClear } from './reglas'
import type { Cita } from './tipos'

export interface Resultado {
  /** Ticks on the clock. */
  cuadros: number
  /** What the ranking holds: ticks without the bonus, or points. */
  final: number
  /** Bullets left, and the ticks that each takes off the time. */
  balas: number
  bono: number
  /** 0 to 2; 3: not among the best. */
  puesto: number
  /** The ranking with the new result; factory entries are negative. */
  lista: Podio | null
}
type Podio = [number, number, number]

/** Again, on, out. */
export type OpcionesClear = [OpcionClear | null, OpcionClear | null, OpcionClear | null]

const FUERA = 3

export const superadas = (c: Cendral): string[] => (c.listaSuperadas ??= leerSuperadas())

// ---------------------------------------------------------------- ranking

/** Times: the smaller the better, and a new one stands above an equal one. */
export function ponerTiempo(lista: Podio, final: number): number {
  const sin = (v: number) => Math.abs(v) >>> 0
  // A time below zero, as a shooting bonus may make it, counts as the largest of all.
  const nuevo = final >>> 0
  if (sin(lista[2]) < nuevo) return FUERA
  let p = 2
  for (; p > 0; p--) {
    const antes = lista[p - 1] ?? 0
    if (sin(antes) < nuevo) break
    lista[p] = antes
  }
  lista[p] = final
  return p
}

/** Points: the larger the better, and new ones stand below equal ones. */
export function ponerPuntos(lista: Podio, final: number): number {
  let p = FUERA
  for (; p > 0; p--) {
    const antes = lista[p - 1] ?? 0
    if (Math.abs(antes) >= final) break
    if (p < FUERA) lista[p] = antes
  }
  if (p < FUERA) lista[p] = final
  return p
}

const conSigno = ({ t, def }: Marca): number => (def ? -t : t)

/** The last room of a relay, whose ranking holds whole runs. */
const cierraCarrera = (c: Cendral): boolean =>
  c.modo === MODO.relevos && c.st === c.orden.at(-1) && !c.vr?.ranking

function anotar(c: Cendral, final: number): Pick<Resultado, 'puesto' | 'lista'> {
  const { vr, records, datosMenu } = c
  const claves = vr?.ranking?.vars ?? (cierraCarrera(c) ? datosMenu?.carrera : undefined)
  // What plays by itself is nobody's record.
  if (!claves || c.demoTec) return { puesto: FUERA, lista: null }
  const antes = claves.map(k => records.get(k) ?? SIN_MARCA)
  const [a = SIN_MARCA, b = SIN_MARCA, d = SIN_MARCA] = antes
  const lista: Podio = [conSigno(a), conSigno(b), conSigno(d)]
  const puesto = c.vr2 ? ponerPuntos(lista, final) : ponerTiempo(lista, final)
  if (puesto === FUERA) return { puesto, lista }
  for (const [i, k] of claves.entries()) {
    // Those below have moved down a place, with the day on which they were played.
    const m =
      i < puesto
        ? antes[i]
        : i === puesto
          ? { t: Math.abs(final), def: false, fecha: Date.now() }
          : antes[i - 1]
    if (m) records.set(k, m)
  }
  guardarLS(CLAVE.records, records)
  c.emit('record', { clave: claves.join(','), lista: records, puesto })
  return { puesto, lista }
}

// ---------------------------------------------------------------- the clear

export function ganar(c: Cendral): void {
  const { vr, J } = c
  if (c.estado !== 'juego' || !vr) return
  c.estado = 'clear'
  c.fc = 0
  if (J) J.activo = false
  c.clearInput = false
  const cuadros = c.tiempo
  const tiro = vr.tiro && (!vr.disco || vr.ranking)
  const balas = tiro ? c.balasTotales : 0
  const bono = tiro ? (vr.tiro?.espera ?? 0) : 0
  const neto = cuadros - balas * bono
  const propio = c.vr2 ? c.vr2.puntos : vr.disco ? Math.max(0, neto) : neto
  llevar(c, cuadros)
  const { carrera } = c
  const final = carrera?.modo === MODO.relevos && cierraCarrera(c) ? carrera.total - carrera.restante : propio
  const { puesto, lista } = anotar(c, final)
  avanzar(c)
  c.resultado = { cuadros, final, balas, bono, puesto, lista }
  c.ctx.sonido?.cancion(0)
  if (c.cj && c.camDatos) {
    // Whoever played through his own eyes finds the camera where he looks from.
    if (c.cj.cuadros === c.cjCuadros) c.sincronizarCamara()
    c.cj.aplicar(c.camDatos.llegada)
  }
  c.agendaLista = llegada(c)
  if (c.hud) c.hud.estadoHud = HUD.llego
  c.emit('clear', { st: c.st, modo: c.modo, cuadros, tiempo: final, puesto })
}

/** What goes on to the next room of a run. */
function llevar(c: Cendral, cuadros: number): void {
  const { carrera, carreraD, invDisco: inv } = c
  if (carrera?.modo === MODO.relevos) carrera.restante -= cuadros
  else if (carrera) {
    carrera.acumulado = cuadros
    carrera.municion = c.balasTotales
  }
  if (!carreraD) return
  carreraD.acumulado = cuadros
  if (inv)
    carreraD.inv = {
      armas: [...inv.armas],
      armasMax: [...inv.armasMax],
      items: [...inv.items],
      arma: NO_LLEVA.armas.includes(inv.arma) ? -1 : inv.arma,
      item: NO_LLEVA.items.includes(inv.item) ? -1 : inv.item,
    }
}
/** What isn't in hand any more when the next mission begins: sights and boxes. */
const NO_LLEVA = { armas: [4, 9], items: [1, 2, 6] }

/** A clear opens at most one more step of the menu. */
function avanzar(c: Cendral): void {
  const { vr, mision } = c
  if (c.demoTec) return
  const paso = vr?.clear.progreso.find(([de]) => de === c.progreso)
  if (paso) {
    c.progreso = paso[1]
    guardarLS(CLAVE.progreso, c.progreso)
  }
  if (!vr?.disco || !mision || c.superadas.includes(mision)) return
  c.superadas.push(mision)
  guardarLS(CLAVE.superadas, c.superadas)
}

// ---------------------------------------------------------------- what happens then

export function agenda(c: Cendral): void {
  // An entry may begin another list: the room that it loads.
  for (const cita of c.agendaLista)
    if (!cita.hecho && cita.t <= c.fc) {
      cita.hecho = true
      cita.fn()
    }
}

const admitir = (c: Cendral) => () => {
  c.clearInput = true
}
const salirWarp = (c: Cendral) => () => c.warp?.salir()
const invitar = (c: Cendral) => () => c.clear?.mensaje()
const borrar = (c: Cendral) => () => c.hud?.borrar()

function cita(c: Cendral, { t, chara, mesg, efecto, voz, pad }: SucesoSala): Cita | null {
  const [a, que] = mesg ?? []
  if (chara === 'VRCLEAR') return { t, fn: () => crearClear(c) }
  if (a === H.ORVEKWARP && que === H.SALIR) return { t, fn: salirWarp(c) }
  if (que === H.CONTINUAR) return { t, fn: invitar(c) }
  if (a === H.VR && que === H.BORRAR_HUD) return { t, fn: borrar(c) }
  if (efecto !== null) return { t, fn: () => c.sonar(efecto) }
  if (voz !== null) return { t, fn: () => c.reproducirVoz(voz) }
  if (pad) return { t, fn: admitir(c) }
  return que === PALABRA.KILL ? { t, fn: () => quitarGuardias(c, a ?? 0) } : null
}

function quitarGuardias(c: Cendral, nombre: number): void {
  for (const g of c.guardias)
    if ((g.nombre & 0xffff) === nombre) {
      g.o.visible = false
      g.inactivo = true
    }
}

/** Where the camera file has no timeline for the goal. */
const ORDINARIA = { muestra: 15, sale: 85, admite: 90, se: 189 } as const

function llegada(c: Cendral): Cita[] {
  const sucesos = c.camDatos?.llegada_ev ?? []
  const clear = c.vr?.clear
  const citas = sucesos.flatMap(s => cita(c, s) ?? [])
  const muestra = (t: number): Cita => ({ t, fn: () => crearClear(c) })
  let hay = sucesos.some(s => s.chara === 'VRCLEAR')
  if (sucesos.length === 0) {
    hay = true
    citas.push(
      muestra(clear?.mostrar ?? ORDINARIA.muestra),
      {
        t: ORDINARIA.sale,
        fn() {
          salirWarp(c)()
          c.sonar(ORDINARIA.se)
          invitar(c)()
          borrar(c)()
        },
      },
      { t: ORDINARIA.admite, fn: admitir(c) },
    )
  } else if (!hay && clear && clear.mostrar !== null) {
    hay = true
    citas.push(muestra(clear.mostrar))
  }
  const auto = clear?.automatico
  if (!auto) return citas
  if (c.vr?.disco) {
    const t = auto.cuadros ?? 42
    return [
      ...citas,
      { t: Math.max(0, t - 11), fn: () => oscurecer(c, 10) },
      { t, fn: () => void (auto.clave ? c.cargarMision(auto.clave, { continuar: true }) : c.abrirMenu()) },
    ]
  }
  if (!hay) citas.push(muestra(0))
  return [
    ...citas,
    { t: 30, fn: () => oscurecer(c, 15) },
    { t: auto.cuadros ?? 45, fn: () => void c.cargarSala(auto.st, c.modo, { continuar: true }) },
  ]
}

const oscurecer = (c: Cendral, total: number): void => {
  c.fade = { modo: 'sale', n: 0, total }
}

function crearClear(c: Cendral): void {
  const { vr, resultado: r } = c
  if (!vr || !r) return
  const { opciones, voces } = vr.clear
  c.opsClear =
    opciones.length === 3
      ? [opciones[0] ?? null, opciones[1] ?? null, opciones[2] ?? null]
      : [opciones[0] ?? null, null, opciones[1] ?? null]
  // What the menu keeps locked isn't reached this way either.
  const sigue = c.opsClear[1]
  if (sigue?.tipo === 'siguiente' && !seAbre(c, sigue, c.modo)) c.opsClear[1] = null
  const voz = voces[r.lista ? r.puesto : FUERA] ?? null
  c.clear = new ClearVR({
    conRecords: r.lista !== null,
    tiroModo: vr.tiro !== null && r.lista !== null,
    balas: r.balas,
    bonif: r.bono,
    final: r.final,
    puesto: r.puesto,
    records: r.lista ?? [0, 0, 0],
    supervivencia: c.modo === MODO.supervivencia,
    siguiente: c.opsClear[1] !== null,
    opSurvival: c.opsClear[1]?.tipo === 'modo',
    ...(c.vr2 && { formato: (n: number) => String(Math.abs(n)).padStart(3, '0') }),
    fondo: c.fondo,
    fuente: c.fuente,
    img: c.img,
    sonar: id => c.sonar(id),
    voz: () => c.reproducirVoz(voz),
  })
}

interface Camino {
  /** Ticks of the fade, and until it happens. */
  fundido: number
  t: number
  fn(): void
}

function camino(c: Cendral, o: OpcionClear): Camino {
  const corto = (fn: () => void): Camino => ({ fundido: 10, t: 15, fn })
  const menu = () => void c.abrirMenu()
  switch (o.tipo) {
    case 'reintentar':
      c.ctx.sonido?.codigo(CODIGO.cortaBucles)
      return { fundido: 25, t: 30, fn: () => c.reintentar() }
    case 'siguiente':
      if (!c.vr?.disco) return corto(() => void c.cargarSala(o.st, c.modo, { continuar: true }))
      return corto(o.clave ? () => void c.cargarMision(o.clave ?? '') : menu)
    case 'modo':
      return corto(() => {
        c.carrera = null
        void c.cargarSala(o.st, o.modo)
      })
    case 'demo':
      return corto(() => c.empezarDemo(0))
    default:
      return corto(menu)
  }
}

export function elegirClear(c: Cendral, op: number): void {
  const o = c.opsClear[op]
  if (!o) {
    void c.abrirMenu()
    return
  }
  const { fundido, t, fn } = camino(c, o)
  c.clearInput = false
  oscurecer(c, fundido)
  c.agendaLista.push({ t: c.fc + t, fn })
}

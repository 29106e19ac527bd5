// The mode's menu state: what it needs from the pack, the way in, and what a choice leads to.
import { entero, lista, listaDe, mapaDe, numeros, registro, rutaSegura, texto } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { todoDesbloqueado } from '../desbloqueo'
import { texturaConsola } from '../efectos_vr'
import { FondoVR } from '../fondo_vr'
import { decir, type Frase } from '../idioma'
import { MenuVR } from '../menu_vr'
import { cargarImg, cargarRotulos, Fuente } from '../pantallas_vr'
import { traer, traerSi } from './archivos'
import type { Cendral } from './cendral'
import { soltarDemo } from './demo'
import { leerFrase, leerMarca, type Marca, type OpcionClear } from './reglas'

/** A row of the room menu, by the number of its choice. */
interface Entrada {
  tipo: string
  st: string
  modo: number
}

export interface DatosMenu {
  entradas: Entrada[]
  /** The rooms in the menu's order: runs through all of them go by it. */
  orden: string[]
  /** Those of them that can play themselves. */
  recorrido: string[]
  /** Record keys for the menu's places; the first stands for the progress. */
  rankings: string[]
  voces: ReadonlyMap<string, string>
  /** What the voices say, for whoever reads it. */
  dichos: ReadonlyMap<string, Frase>
  /** The ranking of a run through all rooms. */
  carrera: readonly [string, string, string]
}

/** All items open. */
const TODO = 32
const MENU = 'vr/menu.json'
const EFECTOS = ['b09b', 'rcm_l', 'refrection6', 'sonic']
/** Where the pack has no ranking of its own for a run through all rooms. */
const CARRERA = { vars: ['carrera_1', 'carrera_2', 'carrera_3'], t: [6300, 8100, 9900] } as const
/** Places of the first page's rows, which the headset's panel counts. */
const FILAS = [3, 4, 5, 7, 8]

const cadenas = (v: unknown) => listaDe(v, x => (typeof x === 'string' ? x : null))

function faltan(c: Cendral, marcas: Iterable<readonly [string, Marca]>): void {
  for (const [k, m] of marcas) if (!c.records.has(k)) c.records.set(k, m)
}

function leerMenu(c: Cendral, v: unknown): DatosMenu {
  const m = registro(v)
  faltan(c, mapaDe(m.rankings_defecto, leerMarca))
  const { vars, inicial } = registro(m.ranking_ta10)
  const [a, b, d, ...mas] = cadenas(vars)
  const propia = a !== undefined && b !== undefined && d !== undefined && mas.length === 0
  const carrera = propia ? ([a, b, d] as const) : CARRERA.vars
  const t = propia ? lista(inicial).map(x => leerMarca(x)?.t) : CARRERA.t
  faltan(
    c,
    carrera.map((k, i) => [k, { t: t[i] ?? 0, def: true }] as const),
  )
  return {
    entradas: lista(m.entradas).map(x => {
      const { tipo, st, modo } = registro(x)
      return { tipo: texto(tipo), st: texto(st), modo: entero(modo, 0, 0, 5) }
    }),
    orden: cadenas(m.orden),
    recorrido: cadenas(m.recorrido ?? m.orden),
    rankings: cadenas(m.rankings_menu),
    voces: mapaDe(m.voces, x => rutaSegura(x)),
    dichos: mapaDe(m.dichos, leerFrase),
    carrera,
  }
}

export async function prepararMenu(c: Cendral): Promise<void> {
  const { base, img } = c
  c.datosMenu = leerMenu(c, await traer(c, MENU))
  const sonar = (id: number) => c.sonar(id)

  const rotulos = Object.keys(registro(await traerSi(c, 'vr/comun/tex/rotulos.json'))).filter(n =>
    rutaSegura(n),
  )
  const imagenes: [nombre: string, ruta: string][] = [
    ['marco', 'vocast/ui/marco.png'],
    ['goC', 'hud/go_continue.png'],
    ['goE', 'hud/go_exit.png'],
  ]
  const cargar = [
    cargarRotulos(img, `${base}vr/comun/tex/`, rotulos),
    ...imagenes.map(async ([n, ruta]) => void img.set(n, await cargarImg(base + ruta))),
  ]
  const efectos = EFECTOS.map(async n => void (c.texEf[n] = await texturaConsola(`${base}vr/comun/${n}.png`)))
  const [letras, logo, lente] = await Promise.all([
    cargarImg(`${base}hud/fuente.png`),
    traerSi(c, 'vr/comun/vrover.json'),
    cargarImg(`${base}vr/comun/refrection6.png`),
    ...cargar,
    ...efectos,
  ])
  c.fuente = new Fuente(letras)
  c.logoOver = numeros(registro(logo).lineas)
  c.imgLente = lente

  c.fondoMenu = new FondoVR({ tipo: 0, tipo2: 0, vR: 22, base })
  c.menuVR = new MenuVR({
    base,
    sonar,
    fondo: c.fondoMenu,
    elegir: n => c.elegirMenu(n),
    guardar: () =>
      c.avisar(
        decir({
          en: 'MEMORY CARD: THE RECORDS ARE KEPT IN THE BROWSER',
          es: 'MEMORY CARD: LOS RÉCORDS SE GUARDAN EN EL NAVEGADOR',
        }),
      ),
  })
  await c.menuVR.listo
  // A menu without its ponds is a menu all the same.
  await c.fondoMenu.listo.catch((e: unknown) => registrarError('vr', `sin fondo: ${mensajeDe(e)}`))
  await c.prepararCatalogo()
}

export function listo(c: Cendral): Promise<void> {
  c.preparando ??= c.prepararMenu().catch((e: unknown) => {
    // One lost download must not shut the mode until the page is loaded again.
    c.preparando = null
    throw e
  })
  return c.preparando
}

const conSigno = (m: Marca | undefined): number => (m ? (m.def ? -m.t : m.t) : 0)

/** How much of the menu is open. */
const abierto = (c: Cendral): number => (c.todo || todoDesbloqueado() ? TODO : Math.max(1, c.progreso))

/** The menus would let the player into that room or mission now. */
export function seAbre(c: Cendral, { st, clave }: OpcionClear, modo: number): boolean {
  if (clave !== undefined) return c.menuD?.abierta(clave) ?? true
  const n = c.datosMenu?.entradas.findIndex(e => e.st === st && e.modo === modo) ?? -1
  return !c.menuVR?.cerrada(n, abierto(c))
}

export async function abrirMenu(c: Cendral): Promise<void> {
  const orden = ++c.ordenes
  await c.listo
  // Meanwhile the player has gone on to something else.
  if (orden !== c.ordenes) return
  c.agendaMenu = null
  if (c.demoTec) soltarDemo(c)
  c.limpiar3D()
  c.over = null
  c.clear = null
  c.pausa = null
  c.fade = null
  c.estado = 'menu'
  c.ctx.sonido?.cancion(0)
  c.menuVR?.abrir({
    progreso: abierto(c),
    records: c.datosMenu?.rankings.slice(1).map(k => conSigno(c.records.get(k))) ?? [],
  })
  c.mision = null
  if (c.volverTitulo !== null && c.tituloD?.hay) {
    const estado = c.volverTitulo
    c.volverTitulo = null
    c.menuD?.cerrar()
    c.volverDisco = false
    c.tituloD.abrir(estado)
  } else if (c.volverDisco && c.menuD?.hay) c.menuD.abrir(c.pilaDisco)
  else c.menuD?.cerrar()
  c.emit('menu', undefined)
}

export function elegirMenu(c: Cendral, n: number): void {
  const e = c.datosMenu?.entradas[n]
  if (!e) return
  const luego = (fundido: number, t: number, fn: () => void) => {
    c.menuVR?.fundirSalida(fundido)
    c.agendaMenu = { t, fn }
  }
  if (e.tipo === 'titulo') {
    luego(25, 30, () => {
      c.cerrar()
      c.emit('salir', undefined)
    })
    return
  }
  c.volverDisco = false
  luego(10, 15, () => {
    c.carrera = null
    if (e.tipo === 'demo') c.empezarDemo(0)
    else void c.cargarSala(e.st, e.modo)
  })
}

export function menu(c: Cendral): { nivel: number; i: number; j: string } {
  const { tituloD, menuD, menuVR } = c
  if (tituloD?.activo) return { nivel: 4, i: tituloD.sel, j: `t|${tituloD.firma}` }
  if (menuD?.activo) return { nivel: 3, i: menuD.tope?.sel ?? 0, j: `d|${menuD.firma}` }
  if (!menuVR) return { nivel: 1, i: 0, j: '' }
  const { pag, cur, firma } = menuVR
  return { nivel: pag === 0 ? 1 : 2, i: Math.max(0, FILAS.indexOf(cur)), j: firma }
}

// A campaign played by a program: from the title into it, and through its stages one after the other, each of which
// hands its record on to the next.
import { fileURLToPath } from 'node:url'
import type { Browser, Page } from 'playwright-core'
import { comoScript } from '../../medidas/pagina/armar'
import { lugarDeBandera } from '../../muestra/guion/banderas'
import { IT } from '../../visor/comun/equipo'
import { LV } from '../../visor/partida/constantes'
import { abrirPagina, alMenuJugar, partidaNueva } from '../navegador'
import { bombas } from './bombas'
import { camino } from './camino'
import { cima, cimaHablada, saltarEscenas } from './cima'
import { crecida } from './crecida'
import type { Cierre } from './piloto/cierres'
import { salina } from './salina'
import { torre } from './torre'
import { valle } from './valle'
import { vivero } from './vivero'

export interface Etapa {
  /** Its record is filed under this. */
  nombre: string
  st: string
  /** Plays it to its end; a text says what went wrong. `hizo`: what his record says that he did before. */
  jugar: (pagina: Page, hizo: readonly Hecho[]) => Promise<string | null>
  /** Watches its opening before that is cut. */
  ver?: (pagina: Page) => Promise<string | null>
}

/** The story's way, in order. */
export const ETAPAS: readonly Etapa[] = [
  { nombre: 'salina', st: 'salina', jugar: salina },
  { nombre: 'bombas', st: 'bombas', jugar: bombas },
  { nombre: 'vivero', st: 'vivero', jugar: vivero },
  { nombre: 'torre', st: 'torre', jugar: torre },
  { nombre: 'cima', st: 'cima', jugar: cima },
  { nombre: 'crecida', st: 'torre', jugar: crecida },
  { nombre: 'camino', st: 'camino', jugar: camino },
  { nombre: 'valle', st: 'valle', jugar: valle, ver: comoAcaba },
]

/** The other end of the fight, and what he sees of it when he comes home. */
export const HABLANDO: Readonly<Record<'cima' | 'valle', Etapa>> = {
  cima: { nombre: 'cima, with a word', st: 'cima', jugar: cimaHablada },
  valle: { nombre: 'valle, together', st: 'valle', jugar: async () => null, ver: comoAcaba },
}

/** Until a stage must stand. The game's clock runs while it is loaded, up to four times as fast as the machine's; s. */
const CARGA = 1000
const cargado = (pagina: Page, aqui: string): Promise<boolean> =>
  pagina.evaluate(([que, s]) => window.piloto.hasta(que, s), [aqui, CARGA] as const)

/** Where the game keeps its record of the last save point. */
const CLAVE = 'qvr_partida_auto'

/** The next stage stands: the record that the game has written by itself on entering it. */
export async function llega(pagina: Page, { st }: Etapa): Promise<string> {
  const aqui = `nivel?.id === '${st}' && juego && !trabas.carga`
  const si = await cargado(pagina, aqui)
  const guardada = await pagina.evaluate(k => localStorage.getItem(k), CLAVE)
  if (!si || !guardada) throw new Error(`no record of ${st}: ${await informe(pagina)}`)
  return guardada
}

const HABLADO = 'cima.odrel.odrelHablado'

/** What he did on the way, by the flags in which the stages remember it. */
const HECHOS = [
  'salina.estreno.estreno',
  'bombas.corriente.paradas',
  'torre.libro.tomado',
  'cima.odrel.odrelVencido',
  HABLADO,
] as const
export type Hecho = (typeof HECHOS)[number]

/** What lies on the quiet way itself. */
const COSAS = ['NVG', 'MINED'] as const

interface Registro {
  st: string
  dificultad: number
  progreso: number
  /** Bytes that aren't 0: their place and value. */
  punto: Record<'g' | 'l', [number, number][]>
}

/** The part of a record that the story goes by: where, how far, what he did, what he carries. */
export function loQueImporta(guardada: string) {
  const { st, dificultad, progreso, punto }: Registro = JSON.parse(guardada)
  const [g, l] = [new Map(punto.g), new Map(punto.l)]
  const palabra = (i: number) => (((l.get(i * 2) ?? 0) | ((l.get(i * 2 + 1) ?? 0) << 8)) << 16) >> 16
  return {
    st,
    dificultad,
    progreso,
    hechos: HECHOS.filter(b => {
      const bit = lugarDeBandera(b, ['', ''])
      return ((g.get(bit >> 3) ?? 0) >> (bit & 7)) & 1
    }),
    lleva: COSAS.filter(k => palabra(LV.Items + IT[k]) > 0),
  }
}

/** The same of the record from which he would go on now. */
async function loQueHizo(pagina: Page): Promise<readonly Hecho[]> {
  const guardada = await pagina.evaluate(k => localStorage.getItem(k), CLAVE)
  return guardada === null ? [] : loQueImporta(guardada).hechos
}

/** The same record of one who has talked with Odrel. */
export function habiendoHablado(guardada: string): string {
  const r: Registro = JSON.parse(guardada)
  const bit = lugarDeBandera(HABLADO, ['', ''])
  const g = new Map(r.punto.g)
  g.set(bit >> 3, (g.get(bit >> 3) ?? 0) | (1 << (bit & 7)))
  return JSON.stringify({ ...r, punto: { ...r.punto, g: [...g] } })
}

/** The end of the night shows Odrel beside him only if they have talked. */
async function comoAcaba(pagina: Page): Promise<string | null> {
  const hablaron = (await loQueHizo(pagina)).includes(HABLADO)
  // The game's clock runs while the scene is being fetched.
  const juntos = await pagina.evaluate(async () =>
    (await window.piloto.hasta('demo.activa', 2000))
      ? window.__qvr.demo?.modelos.some(m => m.info.nombre === 'odrel')
      : null,
  )
  return juntos === hablaron ? null : `talked with Odrel: ${hablaron}; he comes along: ${juntos}`
}

let piloto: Promise<string> | undefined
const elPiloto = () =>
  (piloto ??= comoScript(fileURLToPath(new URL('./piloto/index.ts', import.meta.url)), 'ModuloPiloto'))

/** The title, on a page that the program drives. With a record the game can be continued from there. */
export async function abrirTitulo(
  navegador: Browser,
  sitio: string,
  guardada?: string,
  direccion = '?inicio=0',
) {
  const abierta = await abrirPagina(navegador, 'about:blank', {
    viewport: { width: 320, height: 180 },
    serviceWorkers: 'block',
  })
  const { pagina } = abierta
  await pagina.route('**/__tele', ruta => ruta.fulfill({ status: 204 }))
  await pagina.addInitScript({ content: await elPiloto() })
  // He sees himself from behind: so he turns where he walks.
  await pagina.addInitScript(() => localStorage.setItem('hw_vista', 'hombro'))
  // Whoever closes the page and opens it again goes on from his own last record.
  if (guardada)
    await pagina.addInitScript(
      ([k, v]) => {
        if (localStorage.getItem(k) === null) localStorage.setItem(k, v)
      },
      [CLAVE, guardada] as const,
    )
  await pagina.goto(`${sitio}visor/${direccion}`)
  return abierta
}

/** The stage stands, and its opening has been cut. */
async function entrar(pagina: Page, { st, ver }: Etapa): Promise<string | null> {
  const aqui = `nivel?.id === '${st}' && juego && !trabas.carga && !trabas.cambiando`
  if (!(await cargado(pagina, aqui))) return `never came to ${st}: ${await informe(pagina)}`
  const mal = await ver?.(pagina)
  if (mal) return mal
  await pagina.evaluate(saltarEscenas, 1.5)
  return null
}

export const informe = (pagina: Page): Promise<string> => pagina.evaluate(() => window.piloto.informe())

export async function empezar(pagina: Page, guardada: boolean): Promise<void> {
  if (!guardada) return partidaNueva(pagina)
  await alMenuJugar(pagina)
  await pagina.locator('#partida-ui').getByText('CONTINUE', { exact: true }).click()
}

/** Runs in the page: GAME OVER, and CONTINUE stands there already. */
async function seguirTrasMorir(): Promise<void> {
  const { piloto } = window
  const muerto = () => {
    const { juego, trabas } = window.__qvr
    return juego?.muerto !== false || trabas.muerte || trabas.carga || trabas.cambiando
  }
  while (muerto()) {
    await piloto.pulsar('Enter', 0.1)
    await piloto.pasar(0.5)
  }
}

/** So often he tries a stage before he gives up. */
const INTENTOS = 5

/**
 * Plays one stage. Answers what went wrong, or null. Whoever dies goes on from the save point, as the game offers; and
 * whoever is seen, or finds no way, leaves the game and continues it there. `diga` hears of it.
 */
export async function jugarEtapa(
  pagina: Page,
  etapa: Etapa,
  diga: (que: string) => void = console.log,
): Promise<string | null> {
  for (let n = 1; ; n++) {
    const mal = (await entrar(pagina, etapa)) ?? (await etapa.jugar(pagina, await loQueHizo(pagina)))
    if (!mal || n === INTENTOS) return mal
    diga(`${etapa.nombre}, once more from the save point: ${mal}`)
    if (await pagina.evaluate(() => window.__qvr.juego?.muerto)) await pagina.evaluate(seguirTrasMorir)
    else {
      await pagina.reload()
      await empezar(pagina, true)
    }
  }
}

/** Runs in the page, which has left this stage or is about to. */
const sale = (st: string) =>
  window.piloto.hasta(`trabas.cambiando || trabas.carga || nivel?.id !== '${st}'`, 5)

/** Closing this page would have left these records behind while the stage was played. */
export const cierresDe = async (pagina: Page, { st }: Etapa, desde = 0): Promise<Cierre[]> =>
  (await pagina.evaluate(() => window.piloto.cierres)).slice(desde).filter(c => c.st === st)

/**
 * Nobody who closes the page in the middle of a stage is locked in: a new page goes on from each record and gets out. A
 * text says which one doesn't.
 */
export async function probarCierres(
  navegador: Browser,
  sitio: string,
  etapa: Etapa,
  cierres: readonly Cierre[],
): Promise<string | null> {
  for (const [i, { guardada }] of cierres.entries()) {
    const { pagina, errores, cerrar } = await abrirTitulo(navegador, sitio, guardada)
    await empezar(pagina, true)
    const mal = (await jugarEtapa(pagina, etapa)) ?? errores[0]
    const encerrado = mal ?? ((await pagina.evaluate(sale, etapa.st)) ? null : await informe(pagina))
    await cerrar()
    if (encerrado)
      return `locked in after closing the page, record ${i + 1} of ${cierres.length}: ${encerrado}`
  }
  return null
}

// The catalogue of missions and the bonus title: what they ask of the mode, and the ways between them.
import { registro } from '../comun/leer'
import { MenuDisco, type Mision } from '../menu_vr_disco'
import type { ActorEscena } from '../paddemo'
import { type OpcionesTituloDisco, TituloDisco } from '../titulo_vr_disco'
import { traerSi } from './archivos'
import type { Cendral } from './cendral'
import { SE } from './constantes'
import { leerDemos } from './demo'
import { leerReglas, type Marca, type Reglas } from './reglas'

/** Where the bonus title goes on: its row for the training, after the catalogue. */
const ENTRENAMIENTO = 4

export async function prepararCatalogo(c: Cendral): Promise<void> {
  const sonar = (id: number) => c.sonar(id)
  const menuD = new MenuDisco({
    base: c.base,
    fondo: c.fondoMenu,
    fuente: c.fuente,
    marco: c.img.get('marco'),
    sonar,
    elegir(m) {
      c.pilaDisco = menuD.pila.map(({ sel, ini }) => ({ sel, ini }))
      c.volverTitulo = null
      void c.cargarMision(m.clave)
    },
    salir() {
      menuD.cerrar()
      c.volverDisco = false
      if (c.menuDDesde === 'titulo') c.tituloD?.abrir(ENTRENAMIENTO)
    },
    textoVolver: () => (c.menuDDesde === 'titulo' ? 'EXIT' : null),
    record: m => c.recordsDisco(m),
    superadas: () => c.superadas,
  })
  const datos = await menuD.cargar()
  c.menuD = menuD
  if (!datos) return
  c.vocesDisco = datos.voces
  const op: OpcionesTituloDisco = {
    base: c.base,
    sonar,
    sonido: c.ctx.sonido,
    cuenta: () => c.cuentaDisco(),
    todo: () => menuD.todoAbierto,
    ponerTodo(si) {
      menuD.todoAbierto = si
    },
    sonidoTitulo: () => c.sonidoTitulo(),
    alSalir: () => c.salirTitulo(),
    alEntrenamiento: () => void c.abrirDisco({ desde: 'titulo' }),
    fotos: () =>
      (menuD.datos?.misiones ?? [])
        .filter(m => m.grupo === 'photo' && m.jugable)
        .map(({ clave, titulo }) => ({ clave, titulo: titulo.join(' ') })),
    album: c.ctx.fotos,
    alFoto(clave, estado) {
      c.volverTitulo = estado
      void c.cargarMision(clave)
    },
    reproducir: c.ctx.movie ? (actor, como) => c.reproducirDisco(actor, como) : null,
    demo: () => c.empezarDemoTitulo(),
  }
  c.tituloD = new TituloDisco(op)
  await c.tituloD.listo
  void traerSi(c, 'vr/disco/demos_titulo.json').then(v => {
    c.demosTitulo = leerDemos(v)
  })
}

export function sonidoTitulo(c: Cendral): void {
  const s = c.tituloD?.datos?.sonido
  // It begins in silence; the title's own picture starts the song.
  if (s) c.sonidoDisco({ ...s, canciones: [0, 0] })
}

export function salirTitulo(c: Cendral): void {
  c.tituloD?.cerrar()
  c.menuD?.cerrar()
  c.volverDisco = false
  c.ctx.sonido?.cancion(0)
}

/** Without rules of its own the catalogue counts all that was ever cleared. */
export const cuentaDisco = ({ menuD, superadas }: Cendral): number =>
  menuD?.datos?.menu ? (menuD.prog?.cuenta ?? 0) : superadas.length

export function abrirDisco(c: Cendral, { desde = 'vr1' }: { desde?: 'vr1' | 'titulo' }): boolean {
  if (!c.menuD?.hay) return false
  c.menuDDesde = desde
  c.tituloD?.cerrar()
  if (desde === 'titulo') c.ctx.sonido?.cancion(0)
  c.menuD.abrir(c.pilaDisco)
  c.volverDisco = true
  c.sonar(SE.ENTRAR)
  return true
}

/** Rankings by mission; null while one is on its way, or when there is none. */
const rankings = new WeakMap<Cendral, Map<string, Reglas['ranking']>>()

/** The rows come with a later picture than the first. */
export function recordsDisco(c: Cendral, { clave, limite }: Mision): Marca[] | null {
  if (!limite) return null
  let suyos = rankings.get(c)
  if (!suyos) rankings.set(c, (suyos = new Map()))
  const r = suyos.get(clave)
  if (r === undefined) {
    suyos.set(clave, null)
    void traerSi(c, `vr/disco/${clave}.json`).then(v => {
      suyos.set(clave, leerReglas(registro(v).vr).ranking)
    })
  }
  return r ? r.vars.flatMap((k, i) => c.records.get(k) ?? r.inicial[i] ?? []) : null
}

export interface ComoPelicula {
  /** The player may skip it. */
  cortable: boolean
  alTerminar(): void
}

export function reproducirDisco(
  c: Cendral,
  actor: ActorEscena,
  { cortable, alTerminar }: ComoPelicula,
): boolean {
  const { movie, sonido } = c.ctx
  if (!movie) return false
  sonido?.cancion(0)
  return movie.iniciar(actor, { base: `${c.base}vr/disco/`, cortable, alTerminar })
}

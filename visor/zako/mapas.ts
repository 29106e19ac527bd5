// A map of the stage on which a squad finds its way: ways, floors and walls of its own, and when the page shows another
// map, its pictures and the player's collision, too.
import { type Mesh, type Object3D, Vector3 } from 'three'
import { agregarPiso, nuevoSuelo } from '../comun/suelos'
import { type MapaNivel, PARED, type Punto3, type Zqc } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { Muros, type Segmento } from '../juego'
import { navegador } from '../torres'
import type { ContextoZako } from './tipos'

const enMetros = (p: Punto3) => new Vector3(p[0], p[1], p[2]).multiplyScalar(MM)

export class MapaZako {
  readonly id: number
  readonly nav
  readonly suelo = nuevoSuelo()
  readonly segs: readonly Segmento[]
  readonly muros: Muros
  private readonly objs: Object3D[] = []
  private readonly apagados: Object3D[] = []
  private mallas: Mesh[] = []
  private mostrado = false
  private vivo = true

  /**
   * Builds the way, floors and walls from the collision data at once, in metres; nothing enters
   * the world before `mostrar`.
   */
  constructor(
    readonly m: MapaNivel,
    readonly hz: Zqc,
    readonly visible: boolean,
    private readonly ctx: ContextoZako,
  ) {
    this.id = m.id
    this.nav = navegador(hz.zonas)
    for (const { puntos } of hz.grupos.flatMap(g => g.pisos)) {
      const [a, b, c, d] = puntos
      agregarPiso(this.suelo, [enMetros(a), enMetros(b), enMetros(c), enMetros(d)])
    }
    this.segs = hz.grupos.flatMap(g =>
      g.paredes.map(w => ({ a: enMetros(w.a), b: enMetros(w.b), h: w.alto * MM, flags: w.flags })),
    )
    this.muros = new Muros(this.segs)
  }

  /** The page doesn't show it: floors and walls are asked here. */
  get propio(): boolean {
    return !this.visible
  }

  /** Puts it in the place of the maps on show, once. */
  async mostrar(): Promise<void> {
    // The flag is set before the first await, so a second call returns at once, though the pieces
    // may still be loading.
    if (this.visible || this.mostrado) return
    this.mostrado = true
    const { ctx } = this
    const { visibles, principal } = ctx.nivel
    // An empty list of visible maps means that the main map alone is on show.
    const alaVista = new Set(visibles.length ? visibles : [principal])
    for (const o of ctx.mundo.children) {
      // What is hidden already isn't noted, or `destruir` would switch on objects that were off
      // before this map came.
      if (!o.visible || !alaVista.has(o.userData.mapa)) continue
      o.visible = false
      this.apagados.push(o)
    }
    await Promise.all(this.m.piezas.map(ruta => this.poner(ruta)))
    // `destruir` may have run during the loading and has then cleaned up already; meshes added now
    // would stay in the world and in the shared lists.
    if (!this.vivo) return
    const grupos = this.hz.grupos
    const pisos = ctx.mallaDePisos(grupos.flatMap(g => g.pisos))
    // Walls with the `jugador` bit are left out of the player's collision here, while `segs` and
    // `muros` keep every wall.
    const paredes = ctx.mallaDeParedes(grupos.flatMap(g => g.paredes).filter(w => !(w.flags & PARED.jugador)))
    this.mallas = [pisos, paredes]
    ctx.mundo.add(pisos, paredes)
    // Pushed into the shared lists themselves; a new array here wouldn't reach whoever else holds
    // them.
    ctx.pisos.push(pisos)
    ctx.paredes.push(paredes)
    ctx.recalcular()
  }

  private async poner(ruta: string): Promise<void> {
    // A piece that doesn't load is skipped, and the rest of the map still comes. One that arrives
    // after `destruir` is dropped before it touches the world.
    const o = await this.ctx.cargar(ruta).catch(() => null)
    if (!o || !this.vivo) return
    o.userData.mapaZako = this.id
    o.traverse(m => {
      m.userData.sinColision = true
    })
    this.ctx.mundo.add(o)
    this.ctx.teñir?.(o)
    this.objs.push(o)
  }

  /**
   * Undoes `mostrar` at any stage of it: pieces out, hidden objects back, collision meshes freed
   * and struck from both lists. `vivo` falls first, so loads still under way add nothing. The
   * recalculation runs only if collision meshes had been put in, and the emptied lists leave a
   * second call nothing to undo.
   */
  destruir(): void {
    this.vivo = false
    const { pisos, paredes } = this.ctx
    for (const o of this.objs) o.removeFromParent()
    for (const o of this.apagados) o.visible = true
    for (const m of this.mallas) {
      m.removeFromParent()
      m.geometry.dispose()
      for (const l of [pisos, paredes]) {
        const i = l.indexOf(m)
        if (i >= 0) l.splice(i, 1)
      }
    }
    if (this.mallas.length) this.ctx.recalcular()
    this.objs.length = this.apagados.length = this.mallas.length = 0
  }
}

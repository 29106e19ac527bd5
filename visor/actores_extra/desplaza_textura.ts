// Textures of the stage that run: belts, water, clouds. All surfaces that share one move together.
//
// Options: `-t` their ids, `-n` how many of them count, `-s` texels a tick.
import { Mesh, RepeatWrapping, type Texture } from 'three'
import { hex4 } from '../comun/hash'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { hashTextura } from './consola'
import { SCROLL_PARA, SCROLL_SIGUE, SCROLL_TODOS } from './constantes'
import { num, valor } from './opciones'
import type { ActorExtra } from './tipos'

/** Ticks between two looks for surfaces that have come later. */
const BUSCA = 30

/** 0 while the picture is on its way. */
function altoDe({ image }: Texture): number {
  return typeof image === 'object' && image && 'height' in image ? Number(image.height) || 0 : 0
}

export class DesplazaTextura implements ActorExtra {
  readonly objs = []
  private vel: number
  private parado = false
  private t = 0
  private readonly ids: ReadonlySet<string>
  /** Height in texels of each. */
  private readonly texs = new Map<Texture, number>()
  /** Others, whose names needn't be read again. */
  private readonly ajenas = new WeakSet<Texture>()

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.vel = num(a, 's', 1)
    this.ids = new Set((a.opts.t ?? []).slice(0, num(a, 'n', 1)).map(v => hex4(valor(v))))
    E.registrar(this, SCROLL_TODOS)
  }

  mensaje(h: number): void {
    if (h === SCROLL_SIGUE) this.parado = false
    else if (h === SCROLL_PARA) this.parado = true
    // Nine bits with a sign.
    else this.vel = ((h & 0x1ff) << 23) >> 23
  }

  cuadro(): void {
    if (this.t++ % BUSCA === 0) this.buscar()
    if (this.parado) return
    for (const [t, alto] of this.texs) t.offset.y = (t.offset.y + this.vel / alto) % 1
  }

  private buscar(): void {
    this.E.din.mundo.traverse(o => {
      if (!(o instanceof Mesh)) return
      if (Array.isArray(o.material)) for (const m of o.material) this.mirar(m.map)
      else this.mirar(o.material.map)
    })
  }

  private mirar(t: Texture | null | undefined): void {
    if (!t || this.texs.has(t) || this.ajenas.has(t)) return
    if (!this.ids.has(hashTextura(t.name) ?? '')) {
      this.ajenas.add(t)
      return
    }
    const alto = altoDe(t)
    if (!alto) return
    t.wrapT = RepeatWrapping
    t.needsUpdate = true
    this.texs.set(t, alto)
  }

  morir(): void {
    for (const t of this.texs.keys()) t.offset.y = 0
    this.E.olvidar(this, SCROLL_TODOS)
  }
}

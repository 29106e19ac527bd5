// Water that climbs through a stage, one surface for all its storeys. Whoever wades in it is slow, whoever has his head
// under it hears of that from the script, and eyes see through it. First it takes its time; when the script says so it
// shoots up to the roof, and whoever then stands in a dry corner has no way out any more.
//
// Its place is where the surface begins, its model the surface itself. Options: `-b` the room, two corners in mm; `-h`
// how far it climbs, mm, and `-t` the steps that it takes for that; `-v` mm a step when it shoots up; `-c` its colour;
// `-e` the procedure that hears of heads. Messages: EMPIEZA and ABRE.
import type { Object3D } from 'three'
import { PALABRA } from '../comun/palabras'
import { decir } from '../idioma'
import type { Juego } from '../juego'
import { apoyo } from './apoyo'
import { cargarModelo } from './cuerpo'
import { Jefe } from './jefe'
import type { Jefes } from './jefes'
import { MM } from './numeros'
import type { ActorJefe, AguaQueSube } from './tipos'

/** Steps between the last gurgle and the end, for who is still dry. */
const ESPERA = 240

export class Crecida extends Jefe {
  override pelea = false
  /** Height of the surface, and how far it still climbs slowly; mm. */
  nivel: number
  private queda: number
  private readonly lento: number
  private readonly rapido: number
  private readonly techo: number
  private estado: 'quieta' | 'sube' | 'desborda' = 'quieta'
  private llena = 0
  private hoja: Object3D | null = null
  private readonly area: Juego['aguas'][number] | undefined
  private readonly vista: AguaQueSube | null
  private readonly callar: () => void

  constructor(actor: ActorJefe, mgr: Jefes) {
    super(actor, mgr)
    this.nivel = actor.p[1]
    this.queda = this.opt('h', 0)
    this.lento = this.queda / Math.max(1, this.opt('t', 1))
    this.rapido = this.opt('v', 50)
    const b = (this.opts.b ?? []).filter(v => typeof v === 'number')
    this.techo = Math.max(b[1] ?? 0, b[4] ?? 0)
    const agua = { ...actor, tipo: 'WT_AREA', opts: { b, c: this.opts.c, e: this.opts.e } }
    this.J.actoresJuego([agua])
    this.area = this.J.aguas.find(a => a.nombre === actor.nombre)
    this.vista = this.ctx.agua?.(agua) ?? null
    this.callar = apoyo(mgr).escuchar(actor.nombre, ([que]) => {
      if (que === PALABRA.EMPIEZA) this.estado = 'sube'
      else if (que === PALABRA.ABRE) this.estado = 'desborda'
      else return false
      return true
    })
    this.llenar()
  }

  async iniciar(): Promise<void> {
    const { modelo } = this.actor
    const hoja = modelo ? await cargarModelo(this.ctx, modelo) : null
    if (!hoja || !this.vivo) return
    hoja.userData.propio = true
    this.mgr.mundo.add((this.hoja = hoja))
    this.dibujar()
  }

  override cuadro(): void {
    if (this.estado === 'quieta') return
    const sube = this.estado === 'sube' ? Math.min(this.lento, this.queda) : this.rapido
    this.queda -= sube
    this.nivel = Math.min(this.techo, this.nivel + sube)
    this.llenar()
    if (this.nivel < this.techo || ++this.llena !== ESPERA || this.J.muerto) return
    this.mgr.gameOver(
      decir({ en: 'The water has closed every way out', es: 'El agua cerró todas las salidas' }),
    )
  }

  private llenar(): void {
    if (this.area) this.area.b[4] = this.nivel
    this.vista?.subir(this.nivel * MM)
  }

  override dibujar(): void {
    const [x, , z] = this.actor.p
    this.hoja?.position.set(x * MM, this.nivel * MM, z * MM)
  }

  override destruir(): void {
    this.callar()
    this.vista?.soltar()
    this.hoja?.removeFromParent()
    if (this.area) this.J.aguas.splice(this.J.aguas.indexOf(this.area), 1)
    super.destruir()
  }
}

// A bright arc that jumps between two points of a sphere. Its ends stay; its middle drifts outwards.
import type { Object3D } from 'three'
import { randS, randU } from '../comun/azar'
import type { Punto3 } from '../comun/tipos_nivel'
import { limitar, ratan2 } from '../comun/unidades'
import { Cinta, type Control, interpolar } from './cinta'
import { ordenar } from './plasma'

/** A point twists by no more than this against the one before it, 4096ths. */
const TORCIDO = 512

function medio(m: Control, a: Control, b: Control): void {
  m.largo = a.largo + Math.trunc(((b.largo - a.largo) * 3) / 4)
  m.radio = a.radio + Math.trunc((b.radio - a.radio) / 2)
  m.giro = a.giro + Math.trunc((b.giro - a.giro) / 2)
}

export class PlasmaL {
  readonly malla: Cinta
  private readonly a: Punto3
  private readonly inclina: number
  private readonly rumbo: number
  /** Its length, mm, in steps of 16. */
  private readonly d: number
  private t = 0

  /** Places in mm. It shows for one tick more than `cuadros`. */
  constructor(
    mundo: Object3D,
    a: Readonly<Punto3>,
    b: Readonly<Punto3>,
    private readonly cuadros = 2,
  ) {
    this.a = [...a]
    const [x, y, z] = [0, 1, 2].map(i => b[i] - a[i])
    this.d = Math.floor(Math.hypot(Math.trunc(x / 16), Math.trunc(y / 16), Math.trunc(z / 16))) * 16
    this.inclina = ratan2(this.d, y) & 0xfff
    this.rumbo = ratan2(x, z) & 0xfff
    this.malla = new Cinta(mundo, [255 / 128, 255 / 128, 255 / 128])
    const c = this.malla.controles
    const q = Math.trunc(this.d / 4)
    const radio = (veces: number) => Math.trunc((q * veces * randU(4096)) / 4096)
    c[0].giro = randU(4096)
    c[4] = { giro: randU(512), largo: randU(1024), radio: radio(1) }
    c[8] = { giro: c[4].giro + randS(512), largo: randU(1024) + 1024, radio: radio(2) }
    c[12] = { giro: c[8].giro + randS(512), largo: randU(1024) + 2048, radio: radio(1) }
    c[16].giro = c[12].giro + randS(512)
    ordenar(c)
  }

  /** One tick. False once it is over: then it has gone. */
  cuadro(): boolean {
    if (this.cuadros < this.t) {
      this.quitar()
      return false
    }
    const { malla, d } = this
    this.mover()
    interpolar(malla.controles, medio)
    malla.tender(
      this.a,
      this.inclina,
      this.rumbo,
      c => Math.trunc((c.largo * d) / 4096),
      c => c.radio,
    )
    malla.escribir([16 + randS(16), 16 + randS(16), 16])
    this.t++
    return true
  }

  quitar(): void {
    this.malla.quitar()
  }

  private mover(): void {
    const { controles: c } = this.malla
    const q = Math.trunc(this.d / 4)
    c[0].giro += randS(128)
    for (const i of [4, 8, 12]) {
      c[i].giro += randS(64)
      if (i > 4 && Math.abs(c[i].giro - c[i - 4].giro) > TORCIDO) c[i].giro = c[i - 4].giro + randS(512)
      c[i].largo += randS(32)
    }
    c[4].radio = limitar(c[4].radio + randS(32), 0, q)
    c[8].radio = limitar(c[8].radio + 16 + randS(64), 0, q)
    c[12].radio = limitar(c[12].radio + randS(32), 0, 2 * q)
    const [x, y, z] = [c[4].largo, c[8].largo, c[12].largo].sort((a, b) => a - b)
    c[4].largo = x
    c[8].largo = y
    c[12].largo = z
  }
}

// What one sees of the plant while Odrel fights with it. Every danger is drawn as far as it reaches, first as a glow
// that warns, then as what it is. As the fight goes on the hall gets darker, and lamps count for more.
import {
  AdditiveBlending,
  BackSide,
  CanvasTexture,
  CircleGeometry,
  Color,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MultiplyBlending,
  type Object3D,
  PlaneGeometry,
  RepeatWrapping,
  SphereGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Texture,
  type Vector3,
} from 'three'
import { MM } from '../../comun/unidades'
import { type Boca, FASE, type Fase, OLA, type Pelea, VAPOR, VAPOR_AJENO } from './pelea'
import type { Lugar, Planta } from './planta'

/** The hall's dark lies under all glows. */
const ORDEN = { oscuro: 400, brillo: 410 } as const
/** What is left of the light in each phase. */
const QUEDA: Record<Fase, number> = {
  [FASE.espera]: 0xffffff,
  [FASE.vapor]: 0xfff2e0,
  [FASE.agua]: 0x7f9fc0,
  [FASE.llave]: 0x707c9c,
  [FASE.vencido]: 0xc8d0dc,
  [FASE.hablado]: 0xffffff,
}
const COLOR = {
  vapor: 0xff7a1c,
  agua: 0xff3a20,
  ajeno: 0x46ff90,
  libre: 0x40ff80,
  cerrada: 0x3a0c08,
} as const
/** The lamp on his chest: as always, before he strikes, and when he would listen. */
const LAMPARA = { arde: 0xffc070, pega: 0xff3020, oye: 0x50ffa0 } as const

/** Sparks one behind the other, the first one's size (m), steps for the way and between two, part of the way apart. */
const CHISPAS = { cuantas: 7, lado: 1.9, viaje: 36, pausa: 14, entre: 0.028 } as const
/**
 * The puffs of one grate share a material and start 1/9 of the rise apart, so the column stays
 * evenly filled while each puff climbs and begins again.
 */
const NUBES = 9
const ALTO_VAPOR = 3.4
/**
 * Radians for each count of `b.t`. The callers multiply by `1 + b.t / 40`, so the warning blinks
 * faster as it goes on: 0.35 a step at first, about 1.05 a step when `b.t` is 40.
 */
const PESTAÑEO = 0.35

/** Painted once a page. */
function pintar(lado: number, dibujar: (x: CanvasRenderingContext2D, lado: number) => void): Texture {
  const cv = document.createElement('canvas')
  cv.width = cv.height = lado
  const x = cv.getContext('2d')
  // Without a 2D context the canvas stays blank and the fight goes on with an empty picture
  // instead of an error.
  if (x) dibujar(x, lado)
  const t = new CanvasTexture(cv)
  t.colorSpace = SRGBColorSpace
  return t
}
/**
 * Gives back a painter for `pintar`. The gradient ends at half the side, and the corners beyond it
 * take the last stop's colour. That is why each list of stops ends transparent or black: any other
 * end would show the square.
 */
const redonda =
  (paradas: readonly (readonly [number, string])[]) => (x: CanvasRenderingContext2D, n: number) => {
    const g = x.createRadialGradient(n / 2, n / 2, 0, n / 2, n / 2, n / 2)
    for (const [en, color] of paradas) g.addColorStop(en, color)
    x.fillStyle = g
    x.fillRect(0, 0, n, n)
  }

interface Pinturas {
  nube: Texture
  brillo: Texture
  /** A ring: the edge of a danger is what one has to see. */
  aro: Texture
  espuma: Texture
}
/**
 * Shared by whatever is drawn here, across views. The `soltar` methods free materials but leave
 * these textures alone, since the next view uses them again.
 */
let pinturas: Pinturas | null = null
const pintadas = (): Pinturas =>
  (pinturas ??= {
    nube: pintar(
      32,
      redonda([
        [0, 'rgba(255,255,255,.9)'],
        [0.5, 'rgba(235,240,245,.45)'],
        [1, 'rgba(220,230,240,0)'],
      ]),
    ),
    brillo: pintar(
      32,
      redonda([
        [0, '#fff'],
        [0.18, '#bbb'],
        [0.5, '#333'],
        [1, '#000'],
      ]),
    ),
    aro: pintar(
      64,
      redonda([
        [0, '#5a5a5a'],
        [0.78, '#2c2c2c'],
        [0.86, '#fff'],
        [0.97, '#888'],
        [1, '#000'],
      ]),
    ),
    espuma: pintar(32, (x, n) => {
      let r = 7
      for (let i = 0; i < n; i++)
        for (let k = 0; k < n; k++) {
          // A fixed sequence instead of chance, so the foam looks the same on every load. From 7
          // comes 7 * 75 + 74 = 599; 599 % 9 is 5, so the first pixel is a dark one, with 599 % 40
          // = 39 added to its red and green.
          r = (r * 75 + 74) % 65537
          const claro = r % 9 < 3
          x.fillStyle = claro ? 'rgba(236,246,250,.95)' : `rgba(${110 + (r % 40)},${160 + (r % 40)},190,.8)`
          x.fillRect(i, k, 1, 1)
        }
    }),
  })

/**
 * Black adds nothing under additive blending, so the picture needs no alpha. Each call makes its
 * own material, because callers recolour it in every step; whoever calls must also dispose of it.
 */
const brillo = (color: number, lado: number): Sprite => {
  const s = new Sprite(
    new SpriteMaterial({ map: pintadas().brillo, color, blending: AdditiveBlending, depthWrite: false }),
  )
  s.scale.setScalar(lado)
  s.renderOrder = ORDEN.brillo
  return s
}

/** One grate: the ring that warns, and the steam. */
class Chorro {
  readonly o = new Group()
  private readonly aro: Mesh<CircleGeometry, MeshBasicMaterial>
  private readonly vapor = new SpriteMaterial({ map: pintadas().nube, transparent: true, depthWrite: false })
  private readonly nubes: Sprite[]

  constructor(x: number, z: number) {
    this.o.position.set(x * MM, 0, z * MM)
    // A disc of radius 1 laid flat, so that its scale in `dibujar` is simply the reach in metres.
    this.aro = new Mesh(
      new CircleGeometry(1, 24).rotateX(-Math.PI / 2),
      new MeshBasicMaterial({ map: pintadas().aro, blending: AdditiveBlending, depthWrite: false }),
    )
    // A little above the floor, or the two surfaces would flicker through each other.
    this.aro.position.y = 0.05
    this.aro.renderOrder = ORDEN.brillo
    this.nubes = Array.from({ length: NUBES }, () => {
      const s = new Sprite(this.vapor)
      s.renderOrder = ORDEN.brillo
      return s
    })
    this.o.add(this.aro, ...this.nubes)
    this.o.visible = false
  }

  dibujar(b: Boca, reloj: number): void {
    this.o.visible = b.estado !== 'quieta'
    if (!this.o.visible) return
    const avisa = b.estado === 'avisa'
    // The reach comes from the constants of the fight's own module, so ring and column change with
    // them. Steam marked `ajena` has its own reach as well as its own colour.
    const radio = (b.ajena ? VAPOR_AJENO : VAPOR) * MM
    this.aro.scale.setScalar(radio)
    // Swings between 0.1 and 1 while it warns, and stays at full strength once the steam is out.
    const late = avisa ? 0.55 + 0.45 * Math.sin(b.t * PESTAÑEO * (1 + b.t / 40)) : 1
    // The colour is set anew before it is scaled; scaling what the last step left would fade the
    // ring to black.
    this.aro.material.color.set(b.ajena ? COLOR.ajeno : COLOR.vapor).multiplyScalar(late)
    // The steam comes up over three counts: about 0.28 at 1, 0.57 at 2, and 0.85 from 3 on.
    this.vapor.opacity = avisa ? 0.35 : Math.min(1, b.t / 3) * 0.85
    for (let i = 0; i < NUBES; i++) {
      const s = this.nubes[i]
      // Wisps over the grate first; then a column as wide as it scalds.
      const k = (reloj * (avisa ? 0.02 : 0.05) + i / NUBES) % 1
      // About 137 degrees between one puff and the next, which keeps neighbours in height from
      // standing above each other; the clock turns the whole column slowly.
      const g = i * 2.4 + reloj * 0.05
      // While it blows, the middles of the puffs drift from a quarter to three quarters of the
      // reach, and their own width fills the rest.
      const lejos = avisa ? 0.25 : radio * (0.25 + 0.5 * k)
      s.position.set(Math.cos(g) * lejos, 0.15 + k * (avisa ? 0.7 : ALTO_VAPOR), Math.sin(g) * lejos)
      s.scale.setScalar(avisa ? 0.3 + 0.4 * k : 1.1 + 1.5 * k)
    }
  }

  soltar(): void {
    this.aro.geometry.dispose()
    this.aro.material.dispose()
    this.vapor.dispose()
  }
}

/** One channel: its whole bed glows, then a wave runs down. */
class Ola {
  readonly o = new Group()
  private readonly aviso: Mesh<PlaneGeometry, MeshBasicMaterial>
  private readonly agua: Mesh<PlaneGeometry, MeshBasicMaterial>
  private readonly frente: Mesh<PlaneGeometry, MeshBasicMaterial>
  private readonly espuma: Texture
  /**
   * Handed to `pelea.ola` in every step; `dibujar` reads only what that call answers.
   */
  private readonly tramo = { de: 0, a: 0 }

  constructor(
    private readonly i: number,
    private readonly pelea: Pelea,
  ) {
    const { x, hasta } = pelea.planta.canales[i]
    const { desde } = pelea.planta
    const ancho = 2 * OLA * MM
    const plano = () => new PlaneGeometry(1, 1).rotateX(-Math.PI / 2)
    this.aviso = new Mesh(
      plano(),
      new MeshBasicMaterial({
        color: COLOR.agua,
        blending: AdditiveBlending,
        transparent: true,
        depthWrite: false,
      }),
    )
    // The glow covers the whole bed from the start. With sluices at 1000 and an end at 5000 it is
    // 4 m long, with its middle at 3 m.
    this.aviso.scale.set(ancho, 1, (hasta - desde) * MM)
    this.aviso.position.set(0, 0.05, ((desde + hasta) / 2) * MM)
    // Repeat and offset belong to the texture, not to the material. With one texture for all
    // channels, waves of different length would overwrite each other's foam, so each has a clone
    // and frees it in `soltar`.
    this.espuma = pintadas().espuma.clone()
    this.espuma.wrapS = this.espuma.wrapT = RepeatWrapping
    const material = () =>
      new MeshBasicMaterial({
        map: this.espuma,
        transparent: true,
        opacity: 0.86,
        side: DoubleSide,
        depthWrite: false,
      })
    this.agua = new Mesh(plano(), material())
    // Unlike the other two planes this one isn't laid flat: it stands up and leans, as the face of
    // the wave.
    this.frente = new Mesh(new PlaneGeometry(1, 1), material())
    this.frente.scale.set(ancho, 1.3, 1)
    this.frente.rotation.x = -0.5
    this.agua.scale.x = ancho
    this.o.position.x = x * MM
    this.o.add(this.aviso, this.agua, this.frente)
    for (const m of this.o.children) m.renderOrder = ORDEN.brillo
    this.o.visible = false
  }

  dibujar(b: Boca): void {
    this.o.visible = b.estado !== 'quieta'
    if (!this.o.visible) return
    // Null means that no water runs yet: then only the bed's glow shows, and the step ends after
    // setting its blink.
    const corre = this.pelea.ola(this.i, this.tramo)
    this.aviso.visible = !corre
    this.agua.visible = this.frente.visible = corre !== null
    if (!corre) {
      this.aviso.material.opacity = 0.34 + 0.28 * Math.sin(b.t * PESTAÑEO * (1 + b.t / 40))
      return
    }
    // At least one millimetre, since a wave that has just begun may have no length and a scale of
    // zero would flatten the matrix. From 2000 to 7000 gives 5 m, which is two repeats of foam, so
    // the pattern keeps its size while the wave grows.
    const largo = Math.max(1, corre.a - corre.de) * MM
    this.espuma.repeat.set(1, largo / 2.5)
    this.espuma.offset.y = b.t * 0.17
    this.agua.scale.z = largo
    this.agua.position.set(0, 0.42 + 0.05 * Math.sin(b.t * 0.9), corre.de * MM + largo / 2)
    // At the channel's end the face goes, while the water behind it is still drawn.
    this.frente.visible = corre.a < this.pelea.planta.canales[this.i].hasta
    this.frente.position.set(0, 0.5, corre.a * MM)
  }

  soltar(): void {
    for (const m of [this.aviso, this.agua, this.frente]) {
      m.geometry.dispose()
      m.material.dispose()
    }
    this.espuma.dispose()
  }
}

/** A wheel on its stand, and the lamp that tells whether it would do something. */
export class Rueda {
  private readonly luz = brillo(COLOR.cerrada, 0.5)
  /** Stands over a wheel that would help: seen from the whole hall. */
  private readonly haz = brillo(COLOR.libre, 1)
  private giro = 0

  constructor(
    readonly o: Object3D,
    p: Vector3,
  ) {
    o.position.copy(p)
    this.luz.position.set(0, 0.42, 0)
    this.haz.scale.set(0.9, 7, 1)
    this.haz.position.set(0, 2.6, 0)
    // Both hang on the wheel's own object, so they go wherever it goes and leave the stage with
    // it.
    o.add(this.luz, this.haz)
  }

  girar(): void {
    // Thirty steps of 0.3 radians, almost one and a half turns. Another call while it still turns
    // starts the count again and doesn't add to it.
    this.giro = 30
  }

  dibujar(libre: boolean, apura: boolean, reloj: number): void {
    if (this.giro > 0) {
      this.giro--
      this.o.rotation.y += 0.3
    }
    // Under pressure it rattles on its spindle.
    this.o.rotation.z = libre && apura ? 0.05 * Math.sin(reloj * 2.1) : 0
    const late = libre ? 0.75 + 0.25 * Math.sin(reloj * 0.4) : 1
    this.luz.material.color.set(libre ? COLOR.libre : COLOR.cerrada).multiplyScalar(late)
    this.luz.scale.setScalar(libre ? 1.8 : 0.4)
    this.haz.visible = libre
    this.haz.material.color.set(COLOR.libre).multiplyScalar(0.5 * late)
  }

  /**
   * Only the two glows are freed here. The wheel's model came from outside, and `Vista.soltar`
   * hands it to `olvidar`.
   */
  soltar(): void {
    this.luz.material.dispose()
    this.haz.material.dispose()
  }
}

/** Pressure on its way: sparks run round the wall, from his levers to the wheel that would send it back. */
class Presion {
  readonly o = new Group()
  private readonly chispas: Sprite[]
  /** Steps since the pipe began to fill, and for which wheel. */
  private t = 0
  /**
   * No wheel has this index, so the first one under pressure counts as a change and its sparks
   * start at the levers.
   */
  private rueda = -1

  constructor(private readonly planta: Planta) {
    this.chispas = Array.from({ length: CHISPAS.cuantas }, (_, i) =>
      brillo(COLOR.libre, CHISPAS.lado * (1 - i / CHISPAS.cuantas)),
    )
    this.o.add(...this.chispas)
    this.o.visible = false
  }

  dibujar(rueda: number, desde: Lugar): void {
    const { anillo, ruedas } = this.planta
    if (rueda !== this.rueda) {
      this.rueda = rueda
      this.t = 0
    }
    // Has to come before the angles are worked out: with -1 there is no wheel to look up, and a
    // stage may have no pipe.
    this.o.visible = rueda >= 0 && anillo !== null
    if (!this.o.visible || !anillo) return
    const a = Math.atan2(desde.x, desde.z)
    // Angles are measured from z towards x, which is why x takes the sine and z the cosine below.
    // From 3 to -3 the plain difference is -6; taking away the nearest whole turn leaves about
    // 0.28, a short step instead of nearly the whole round.
    const arco = Math.atan2(ruedas[rueda].x, ruedas[rueda].z) - a
    // The shorter way round.
    const giro = arco - Math.round(arco / (2 * Math.PI)) * 2 * Math.PI
    // Runs past 1 during the pause, which lets the tail arrive. The last spark is 6 * 0.028 =
    // 0.168 behind, so the pipe is empty from count 43 to 49, and then the round of 50 begins
    // again.
    const va = (this.t++ % (CHISPAS.viaje + CHISPAS.pausa)) / CHISPAS.viaje
    for (let i = 0; i < this.chispas.length; i++) {
      const k = va - i * CHISPAS.entre
      const s = this.chispas[i]
      s.visible = k >= 0 && k <= 1
      const g = a + giro * k
      s.position.set(Math.sin(g) * anillo.radio * MM, anillo.alto * MM, Math.cos(g) * anillo.radio * MM)
    }
  }

  soltar(): void {
    for (const s of this.chispas) s.material.dispose()
  }
}

export class Vista {
  private readonly o = new Group()
  private readonly presion: Presion
  private readonly chorros: Chorro[]
  private readonly olas: Ola[]
  private readonly oscuro: Mesh<SphereGeometry, MeshBasicMaterial>
  private readonly luz = new Color(0xffffff)
  private readonly meta = new Color(0xffffff)
  private readonly lampara = brillo(LAMPARA.arde, 0.7)
  private readonly suelo: Mesh<CircleGeometry, MeshBasicMaterial>
  private reloj = 0

  constructor(
    mundo: Object3D,
    private readonly pelea: Pelea,
    private readonly ruedas: readonly Rueda[],
  ) {
    const { planta } = pelea
    this.presion = new Presion(planta)
    this.chorros = planta.rejas.map(({ x, z }) => new Chorro(x, z))
    this.olas = planta.canales.map((_, i) => new Ola(i, pelea))
    // A small sphere seen from inside that multiplies what is already on the picture. It ignores
    // depth, so it darkens near and far alike, and its render order puts it before the glows,
    // which keep their full strength.
    this.oscuro = new Mesh(
      new SphereGeometry(0.9, 12, 8),
      new MeshBasicMaterial({
        blending: MultiplyBlending,
        premultipliedAlpha: true,
        side: BackSide,
        depthTest: false,
        depthWrite: false,
        transparent: true,
        fog: false,
      }),
    )
    this.oscuro.renderOrder = ORDEN.oscuro
    // Its place is only set at the moment of drawing, so a test against the camera's view
    // beforehand would use an old one and could drop it.
    this.oscuro.frustumCulled = false
    // About whichever eye looks: the picture's camera moves more often than the rules step.
    this.oscuro.onBeforeRender = (_R, _escena, cam) => {
      this.oscuro.matrixWorld.copyPosition(cam.matrixWorld)
    }
    this.suelo = new Mesh(
      new CircleGeometry(1, 20).rotateX(-Math.PI / 2),
      new MeshBasicMaterial({ map: pintadas().brillo, blending: AdditiveBlending, depthWrite: false }),
    )
    this.suelo.renderOrder = ORDEN.brillo
    this.o.add(
      ...this.chorros.map(c => c.o),
      ...this.olas.map(c => c.o),
      ...ruedas.map(r => r.o),
      this.presion.o,
      this.oscuro,
      this.lampara,
      this.suelo,
    )
    // Runs once, after everything has been added; a part added later would lack these marks.
    // Sprites are kept out of ray tests because three's own test for them needs a camera on the
    // raycaster.
    this.o.traverse(m => {
      m.userData.sinColision = m.userData.propio = true
      if (m instanceof Sprite) m.raycast = () => {}
    })
    // Scenes put away the people of the stage, and this with them.
    this.o.userData.personaje = true
    mundo.add(this.o)
  }

  girar(i: number): void {
    this.ruedas[i]?.girar()
  }

  /** `pecho`: where his lamp hangs; `pies`: the floor before him. Metres. */
  dibujar(pecho: Vector3, pies: Vector3): void {
    const { pelea } = this
    // Counts calls, not time: steam, lamps and rattling keep their pace only if this is called
    // once a step.
    this.reloj++
    for (let i = 0; i < this.chorros.length; i++) this.chorros[i].dibujar(pelea.rejas[i], this.reloj)
    for (let i = 0; i < this.olas.length; i++) this.olas[i].dibujar(pelea.canales[i])
    for (let i = 0; i < this.ruedas.length; i++)
      this.ruedas[i].dibujar(pelea.sigue && pelea.libre(i), i === pelea.viva, this.reloj)
    this.presion.dibujar(pelea.viva, pelea.planta.camino[0])
    // Six hundredths of the remaining difference in each step, so a change of phase darkens or
    // clears the hall gradually; after some 38 steps a tenth of it is left.
    this.luz.lerp(this.meta.set(QUEDA[pelea.fase]), 0.06)
    this.oscuro.material.color.copy(this.luz)
    // White adds up to 3, but the steps above only come near it. Below this small margin the
    // sphere is left out, as it would change next to nothing.
    this.oscuro.visible = this.luz.r + this.luz.g + this.luz.b < 2.97
    this.alumbrar(pecho, pies)
  }

  private alumbrar(pecho: Vector3, pies: Vector3): void {
    const { hace, fase, caido, escucharia, t } = this.pelea
    const pega = hace === 'alza' || hace === 'pega' || hace === 'tira' || hace === 'gira'
    const oye = (caido && escucharia) || fase === FASE.hablado
    // Listening goes before striking in the colour, though `fuerza` still pulses if both hold.
    const color = oye ? LAMPARA.oye : pega ? LAMPARA.pega : LAMPARA.arde
    const fuerza = pega ? 0.8 + 0.4 * Math.sin(t * 0.9) : 1
    this.lampara.material.color.set(color).multiplyScalar(fuerza)
    this.lampara.position.copy(pecho)
    this.lampara.scale.setScalar(!pega && !oye ? 0.9 : fase === FASE.llave ? 1.4 : 2.4)
    this.suelo.visible = fase === FASE.llave || oye
    this.suelo.material.color.set(color).multiplyScalar(0.55 * fuerza)
    this.suelo.position.copy(pies)
    // Raised on the copy, so the caller's `pies` stays as it was.
    this.suelo.position.y += 0.06
    this.suelo.scale.setScalar(pega ? 2.3 : 1.9)
  }

  soltar(olvidar?: (o: Object3D) => void): void {
    this.o.removeFromParent()
    for (const c of [...this.chorros, ...this.olas]) c.soltar()
    const sueltos: { material: Material; geometry?: { dispose(): void } }[] = [this.oscuro, this.suelo]
    for (const m of sueltos) {
      m.geometry?.dispose()
      m.material.dispose()
    }
    this.lampara.material.dispose()
    this.presion.soltar()
    // The wheels were made outside but end here with the view, so they can't be given to another
    // one. `olvidar` gets each object before its glows are freed.
    for (const r of this.ruedas) {
      olvidar?.(r.o)
      r.soltar()
    }
  }
}

// What one sees of the chase: the road that goes by, the truck behind with its gunner and its lamps, sacks, and the
// light by which every blow is told before it falls.
import {
  AdditiveBlending,
  BoxGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  type Sprite,
  Vector3,
} from 'three'
import {
  aVisor,
  Cuerpo,
  efecto,
  humo,
  MJ,
  mover,
  type Recursos,
  sprite,
  sumar,
  TEXTURA,
  type V,
  V3,
} from '../persecucion/jeep_base'
import type { Camion } from './camion'
import type { Caza } from './caza'
import { CAMINO, CAMION, CARRILES, mm, PLATAFORMA } from './medidas'

export const MODELOS = {
  tramo: 'actores/cam_tramo',
  camion: 'actores/cam_camion',
  saco: 'actores/cam_saco',
  tirador: 'personajes/guardia',
} as const
export const ANIM = 'enemy'
/** Motions of the gunner. */
const APUNTA = 3
const TIRA = 4

/** Pieces of road, their length, and where the first of them may be; metres. */
const VIA = { tramos: 9, largo: 24, desde: -132 } as const
const COLOR = {
  faro: 0xfff0c8,
  mira: 0xff2010,
  guiño: 0xff9020,
  listo: 0x40ff80,
  falta: 0x601008,
  sal: 0xf4f0e8,
  agua: 0xc8dcf0,
} as const
/** Where the truck's lamps are, from the middle of its bumper on the road; metres. */
const FAROS = [-0.78, 0.78] as const
const FARO = { y: 0.95, z: 0.08 } as const
/** Where the gunner stands. */
const PUESTO = { x: CAMION.boca[0], y: 1.65, z: CAMION.boca[2] - 0.75 } as const
/** His rifle's muzzle is this far before him. */
const MIRA_ANCHO = 0.035
/**
 * As long as the part that `BARRE` in `caza.ts` sweeps, from the tailgate to -1.3 m; change both
 * together, or the strip no longer shows where he is thrown over.
 */
const FRANJA = 2.1
const ENCIMA = 500

/**
 * Each call makes a material of its own, so beam and strip can fade separately. Without depth
 * writes the glow hides nothing that is drawn after it.
 */
const brillante = (color: number) =>
  new MeshBasicMaterial({ color, blending: AdditiveBlending, transparent: true, depthWrite: false })

const suelta = <M extends Object3D>(m: M): M => {
  m.userData.sinColision = true
  m.frustumCulled = false
  m.raycast = () => {}
  return m
}

/**
 * Shows the state that a step of `Caza` has left. `dibujar` sets everything for that step;
 * `suavizar` then puts road and truck between the last two steps. What goes by with the road hangs
 * on `suelo`, the truck has a group of its own because it has its own speed, and the warnings for
 * the player hang on `raiz`, in the frame of his truck.
 */
export class Vista {
  /** The gunner, as weapons find him. */
  readonly blanco = new Group()
  /** What lies on the road and goes by with it. */
  private readonly suelo = new Group()
  private readonly via: Object3D[] = []
  /**
   * A sack without a model keeps its place as null, since the index must match that of
   * `caza.sacos`.
   */
  private readonly sacos: (Object3D | null)[] = []
  private readonly camion = new Group()
  private readonly tirador: Cuerpo
  private readonly modelos: Object3D[] = []
  private readonly faros: Sprite[]
  private readonly guiños: Sprite[]
  private readonly listos: Sprite[]
  private readonly ojo: Sprite
  private readonly marca: Sprite
  private readonly rayo = suelta(new Mesh(new BoxGeometry(1, 1, 1), brillante(COLOR.mira)))
  private readonly franja = suelta(
    new Mesh(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2), brillante(COLOR.mira)),
  )
  /** Way of the road so far, and in the last step; m. */
  private avance = 0
  private paso = 0
  /** The truck in the last two steps. */
  private readonly antes = new Vector3()
  private readonly ahora = new Vector3()

  constructor(
    private readonly raiz: Object3D,
    private readonly rec: Recursos,
    private readonly caza: Caza,
    teñir?: (o: Object3D) => void,
  ) {
    const { camion } = this
    // The road brings its own morning light along.
    for (let i = 0; i < VIA.tramos; i++) {
      const o = rec.nuevo(MODELOS.tramo)
      if (o) this.via.push(o)
    }
    for (const tramo of this.via) this.suelo.add(tramo)
    const poner = (modelo: string, en: Object3D): Object3D | null => {
      const o = rec.nuevo(modelo)
      if (!o) return null
      en.add(o)
      this.modelos.push(o)
      return o
    }
    for (const _ of caza.sacos) this.sacos.push(poner(MODELOS.saco, this.suelo))
    poner(MODELOS.camion, camion)
    this.tirador = new Cuerpo(rec, MODELOS.tirador, ANIM, camion)
    this.tirador.raiz.position.set(PUESTO.x, PUESTO.y, PUESTO.z)
    this.tirador.config(APUNTA, 0)
    if (this.tirador.o) this.modelos.push(this.tirador.o)
    raiz.add(this.suelo, camion, this.blanco)

    const lampara = (color: number, en: Object3D, x: number, y: number, z: number) => {
      const s = sprite(rec, TEXTURA.halo, color)
      s.position.set(x, y, z)
      en.add(s)
      return s
    }
    this.faros = FAROS.map(x => lampara(COLOR.faro, camion, x, FARO.y, FARO.z))
    this.guiños = FAROS.map(x => lampara(COLOR.guiño, camion, x * 1.4, FARO.y + 0.3, FARO.z))
    for (const s of this.guiños) s.scale.setScalar(1.7)
    this.ojo = lampara(COLOR.mira, camion, ...CAMION.boca)
    // Whoever looks over his own shoulder sees that he is aimed at.
    this.marca = lampara(COLOR.mira, raiz, 0, 0, 0)
    this.marca.material.depthTest = false
    this.marca.renderOrder = ENCIMA
    this.listos = CARRILES.map(x => {
      const s = lampara(COLOR.listo, raiz, x * 0.5, PLATAFORMA.borde + 0.12, PLATAFORMA.cola)
      s.scale.setScalar(0.5)
      return s
    })
    this.franja.scale.set(PLATAFORMA.ancho * 2, 1, FRANJA)
    this.franja.position.set(0, 0.04, PLATAFORMA.cola + FRANJA / 2)
    raiz.add(this.rayo, this.franja)
    for (const o of this.modelos) teñir?.(o)
  }

  /**
   * To be called once a step: it adds to the road's way, the tumbling of sacks and the gunner's
   * motion, so a second call in the same step would advance them twice. Before the first step
   * `pos.z` is 0 and the road stays where it is.
   */
  dibujar(): void {
    const { caza } = this
    this.paso = -caza.sis.pos.z * MJ
    this.avance = (this.avance + this.paso) % (VIA.tramos * VIA.largo)
    for (let i = 0; i < this.via.length; i++) {
      // Nine pieces of 24 m make a loop of 216 m; 432 is added so that `%` gets no negative
      // number. With 10 m gone, piece 0 gets 422 % 216 = 206 and lies at 74 m, ahead, while piece
      // 1 gets 14 and lies at -118 m.
      const z = (i * VIA.largo - this.avance + 2 * VIA.tramos * VIA.largo) % (VIA.tramos * VIA.largo)
      this.via[i].position.set(0, CAMINO, VIA.desde + z)
    }
    for (let i = 0; i < this.sacos.length; i++) {
      const s = caza.sacos[i]
      const o = this.sacos[i]
      if (!o) continue
      o.visible = s.suelto
      aVisor(s.p, o.position)
      // It tumbles as it falls, and lies still.
      if (s.vuela) o.rotation.x -= 0.25
      else o.rotation.x = 0
    }
    for (let i = 0; i < this.listos.length; i++) {
      this.listos[i].material.color.set(caza.falta[i] ? COLOR.falta : COLOR.listo)
      this.listos[i].visible = !caza.acabada
    }
    const { camion } = caza
    this.camion.visible = camion !== null
    if (camion) this.conducir(camion)
    this.avisar(camion)
  }

  suavizar(parte: number): void {
    // At `parte` 0 the ground lies one step back, where it was, and at 1 where `dibujar` put it;
    // the sacks on it come along.
    this.suelo.position.z = (1 - parte) * this.paso
    this.camion.position.lerpVectors(this.antes, this.ahora, parte)
  }

  private conducir(c: Camion): void {
    const { camion, tirador, antes, ahora } = this
    antes.copy(ahora)
    aVisor(c.p, ahora)
    // Without this a new truck would glide in from where the last one was left, and lean as it did
    // so.
    if (c.t === 1 && c.acto === 'viene') antes.copy(ahora)
    camion.position.copy(ahora)
    // A truck that falls turns by 0.05 a step up to 1.2, reached after 24 steps; `|| 1` gives it a
    // side even at x 0. The sway of a stunned one fades to nothing at `c.t` 50.
    const cae = c.acto === 'cae'
    // It leans into its way; whoever skids shows his side.
    camion.rotation.y = cae
      ? Math.sign(c.p.x || 1) * Math.min(1.2, c.t * 0.05)
      : (ahora.x - antes.x) * 2 + (c.acto === 'aturdido' ? 0.22 * Math.sin(c.t * 0.5) * (1 - c.t / 50) : 0)
    camion.rotation.z = cae && c.p.y < mm(CAMINO) ? 0.09 * Math.sin(c.t * 0.12) : 0
    const accion = c.acto === 'tira' ? TIRA : APUNTA
    if (tirador.accion !== accion) tirador.config(accion)
    tirador.tick()
    tirador.pose()
    // It hangs on `raiz`, not on the truck, and `Caravana` reads its position as it stands for the
    // spark of a hit; so the truck's place has to be added here.
    this.blanco.position.set(PUESTO.x, PUESTO.y, PUESTO.z).add(camion.position)

    const pita = c.acto === 'pita' || c.acto === 'embiste'
    const destello = pita && c.t % 6 < 3
    for (const s of this.faros) s.scale.setScalar(cae ? 0.7 : destello ? 3.2 : 1.5)
    const lado = Math.sign(mm(CARRILES[c.carril]) - c.p.x)
    const dobla = (c.acto === 'guiña' || c.acto === 'cambia') && c.t % 8 < 5
    // `lado` points to the lane it is bound for: from -2.4 to 0 gives 1 and so lamp 1, the one at
    // positive x. Once there `lado` is 0 and neither shines.
    for (let i = 0; i < this.guiños.length; i++) this.guiños[i].visible = dobla && lado === (i ? 1 : -1)
  }

  /** Where the next blow falls. */
  private avisar(c: Camion | null): void {
    const { rayo, marca, ojo, franja } = this
    const apunta = c?.acto === 'apunta' || c?.acto === 'tira'
    rayo.visible = marca.visible = ojo.visible = apunta
    franja.visible = c?.acto === 'pita' || c?.acto === 'embiste'
    // Comes after the visibilities are set, so that beam, marks and strip go out when the truck
    // has left.
    if (!c) return
    if (franja.visible) franja.material.opacity = 0.3 + 0.25 * Math.sin(c.t * 0.6)
    if (!apunta) return
    const fija = c.fija
    aVisor(c.cano(), rayo.position)
    aVisor(c.mira, marca.position)
    // Measured before the beam is moved halfway, or it would come out half as long. Muzzle at -20
    // and mark at -2 give 18: a unit box centred at -11 and stretched to 18 reaches both.
    const largo = rayo.position.distanceTo(marca.position)
    rayo.lookAt(marca.position)
    rayo.position.lerp(marca.position, 0.5)
    rayo.scale.set(MIRA_ANCHO, MIRA_ANCHO, largo)
    rayo.material.opacity = fija ? 1 : 0.35 + 0.15 * Math.sin(c.t)
    marca.scale.setScalar(fija ? 1.5 : 0.8)
    ojo.scale.setScalar(fija ? 1.8 : 1)
  }

  // ---------------------------------------------------------------- what flies about

  /** White dust of a sack, or water: so many clouds thrown up. */
  salpica(p: V, que: 'sal' | 'agua', cuantas: number): void {
    const alto = que === 'agua' ? 60 : 26
    for (let i = 0; i < cuantas; i++) {
      const s = sprite(this.rec, TEXTURA.halo, COLOR[que], false)
      // Water starts upwards at 24 to 84 a step, salt at about 10 to 36; 3 is taken off each step,
      // so salt climbs for some 12 steps at most.
      const v = V3((Math.random() - 0.5) * 70, (0.4 + Math.random()) * alto, (Math.random() - 0.5) * 50)
      // The clouds end one after the other: of 7, the first lasts 22 steps and the last 34, and
      // each has faded to 0 by its end.
      const dur = 22 + 2 * i
      efecto(
        this.caza.sis,
        this.raiz,
        s,
        dur,
        (t, e) => {
          if (e.p) aVisor(mover(e.p, v), s.position)
          v.y -= 3
          s.scale.setScalar(0.9 + t * 0.09)
          s.material.opacity = 0.9 * (1 - t / dur)
        },
        { p, mundo: true },
      )
    }
  }
  humea(c: Camion): void {
    humo(this.caza.sis, this.rec, this.raiz, sumar(c.p, V3(0, mm(1.4), mm(-0.8))), 40)
  }

  soltar(olvidar?: (o: Object3D) => void): void {
    for (const o of this.modelos) olvidar?.(o)
    // Sprites share one geometry within three.js, so just their materials are given back; beam and
    // strip own both.
    for (const s of [...this.faros, ...this.guiños, ...this.listos, this.ojo, this.marca])
      s.material.dispose()
    for (const m of [this.rayo, this.franja]) {
      m.geometry.dispose()
      m.material.dispose()
    }
  }
}

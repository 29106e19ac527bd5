// A headset and a renderer for tests: heads and hands are moved by hand.
import { Object3D, type Scene, type Vector3, type WebGLRenderer } from 'three'
import type { AdaptadorCasco, DefinicionPanel, FuenteCasco, Lado, SesionCasco } from './tipos'

class Control implements FuenteCasco {
  readonly targetRayMode = 'tracked-pointer'
  readonly pulsos: number[] = []
  readonly gamepad = {
    axes: [0, 0, 0, 0],
    buttons: Array.from({ length: 6 }, () => ({ pressed: false })),
    hapticActuators: [{ pulse: async (fuerza: number) => void this.pulsos.push(fuerza) }],
  }
  readonly rayo = new Object3D()

  constructor(readonly handedness: Lado) {
    // Down to the floor, away from everything.
    this.rayo.position.set(handedness === 'left' ? -0.25 : 0.25, 1.3, -0.2)
    this.rayo.rotation.x = -Math.PI / 2
  }
}

type Pellizco = Parameters<SesionCasco['addEventListener']>[1]

export class CascoFalso implements AdaptadorCasco {
  puesto = true
  readonly ojos = new Object3D()
  readonly manos = { left: new Control('left'), right: new Control('right') }
  /** Bare hands come beside the controllers. */
  readonly lista: FuenteCasco[] = [this.manos.left, this.manos.right]
  private readonly oyentes: Record<string, Pellizco[]> = { selectstart: [], selectend: [] }
  private readonly una: SesionCasco = {
    addEventListener: (tipo, f) => void this.oyentes[tipo]?.push(f),
  }

  constructor() {
    this.ojos.position.y = 1.6
  }

  activo = () => this.puesto
  cabeza: AdaptadorCasco['cabeza'] = m => {
    this.ojos.updateMatrixWorld()
    return m.copy(this.ojos.matrixWorld)
  }
  fuentes = () => this.lista
  rayo = (f: FuenteCasco) => (f instanceof Control ? f.rayo : null)
  sesion = () => this.una

  /** Degrees, positive to the left. */
  mirar(yaw: number, pitch = 0): void {
    this.ojos.rotation.set((pitch * Math.PI) / 180, (yaw * Math.PI) / 180, 0, 'YXZ')
  }
  boton(lado: Lado, i: number, abajo: boolean): void {
    const b = this.manos[lado].gamepad.buttons[i]
    if (b) b.pressed = abajo
  }
  palanca(lado: Lado, x: number, y: number): void {
    this.manos[lado].gamepad.axes.splice(2, 2, x, y)
  }
  /** Without a point the ray goes to the floor. */
  apuntar(lado: Lado, p: Vector3 | null): void {
    const { rayo } = this.manos[lado]
    // Controllers look along −Z, objects look along +Z.
    if (p) rayo.lookAt(rayo.position.clone().multiplyScalar(2).sub(p))
    else rayo.rotation.set(-Math.PI / 2, 0, 0)
  }
  pellizcar(f: FuenteCasco, si: boolean): void {
    for (const g of this.oyentes[si ? 'selectstart' : 'selectend'] ?? []) g({ inputSource: f })
  }
}

/** Notes which scenes were drawn, and whether the frame was cleared before. */
export function pintorFalso() {
  const dibujadas: [escena: string, limpia: boolean][] = []
  let destino: unknown = null
  const R = {
    autoClear: true,
    xr: { enabled: true },
    info: { autoReset: true },
    render: (s: Scene) => void dibujadas.push([s.name, R.autoClear]),
    clear() {},
    getRenderTarget: () => destino,
    setRenderTarget: (d: unknown) => void (destino = d),
    getClearAlpha: () => 1,
    getClearColor: (c: unknown) => c,
    setClearColor() {},
  }
  return { R: R as unknown as WebGLRenderer, dibujadas }
}

/** Canvases that only have a size, and note what was drawn on them. `elementos` are those of the page. */
export function lienzosFalsos(elementos: Record<string, object> = {}) {
  const trazos: { suave: boolean; partes: unknown[] }[] = []
  const llamadas: [que: string, ...con: unknown[]][] = []
  const x = {
    imageSmoothingEnabled: true,
    drawImage: (_: unknown, ...partes: unknown[]) =>
      void trazos.push({ suave: x.imageSmoothingEnabled, partes }),
  }
  const pincel = new Proxy<Record<string, unknown>>(x, {
    get: (t, que) => t[String(que)] ?? ((...con: unknown[]) => void llamadas.push([String(que), ...con])),
  })
  const document = {
    createElement: () => {
      const lienzo: object = {
        width: 300,
        height: 150,
        getContext: () => Object.assign(pincel, { canvas: lienzo }),
      }
      return lienzo
    },
    getElementById: (id: string) => elementos[id] ?? null,
  }
  return { trazos, llamadas, document }
}

/** A panel that always shows, unless it says otherwise. */
export const def = (id: string, mas: Partial<DefinicionPanel> = {}): DefinicionPanel => ({
  id,
  tipo: 'centro',
  visible: () => true,
  ...mas,
})

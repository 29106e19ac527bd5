// The look of the whole 3D picture: plain, as the console showed it, on a tube, on an old television. While a frame
// is drawn, everything aimed at the screen goes into a target of its size; at the end that target is shown through
// the look's shader. Whoever draws needs to know nothing of it.
import {
  NearestFilter,
  PerspectiveCamera,
  Scene,
  type ShaderMaterial,
  type Texture,
  Vector2,
  Vector4,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { blurGuion } from '../blur_guion'
import { GUARDADA } from '../comun/guardadas'
import { Oyentes } from '../comun/oyentes'
import { crearLamina, crearPase, cubrir, type OpcionesLamina } from '../comun/pantalla_completa'
import { aumento, esFiltro, FILTROS, type Filtro, SOMBREADORES } from './modos'
import { Realimentacion } from './realimentacion'

export { aumento, FILTROS, FILTROS_EN, type Filtro, NOMBRES_FILTRO, TRAMA } from './modos'

export class FiltroPantalla {
  private _modo: Filtro = GUARDADA.filtro.leer()
  private readonly tactil: boolean
  private captura: WebGLRenderTarget | null = null
  private capturando = false
  private desvio: WebGLRenderTarget | null = null
  private dibujado = false
  /** The last thing drawn was a clear, which doesn't reach the texture by itself. */
  private soloBorrado = false
  private readonly oyentes = new Oyentes<Filtro>('filtro')
  private readonly materiales = new Map<Filtro, ShaderMaterial>()
  private readonly entradas = {
    tFuente: { value: null as Texture | null },
    uTam: { value: new Vector2() },
    uLogica: { value: new Vector2() },
    uTiempo: { value: 0 },
  }
  private readonly inicio = performance.now()
  private readonly realimentacion = new Realimentacion(blurGuion)

  /** The renderer's own operations, past the redirection. */
  private readonly propias: Pick<WebGLRenderer, 'render' | 'setRenderTarget'>
  private readonly tam = new Vector2()
  private readonly zona = new Vector4()

  constructor(
    private readonly R: WebGLRenderer,
    { tactil = false }: { tactil?: boolean } = {},
  ) {
    this.tactil = tactil
    this.propias = { render: R.render.bind(R), setRenderTarget: R.setRenderTarget.bind(R) }
    this.desviar()
  }

  get modo(): Filtro {
    return this._modo
  }

  /** A filter or a blur is drawn now. A headset shows neither. */
  get activo(): boolean {
    return (this._modo !== 'ninguno' || blurGuion.actual !== null) && !this.R.xr.isPresenting
  }

  /** Where all goes that is aimed at the screen; null is the canvas. */
  private get pantalla(): WebGLRenderTarget | null {
    return this.desvio ?? (this.capturando ? this.captura : null)
  }

  /** Watches what the renderer aims at the canvas. */
  private desviar(): void {
    const { R, propias } = this
    const { clear, setViewport, setScissor } = R
    R.setRenderTarget = (destino, cara, nivel) => {
      const { pantalla } = this
      if (pantalla && (destino === null || destino === pantalla)) this.atar()
      else propias.setRenderTarget(destino, cara, nivel)
    }
    R.render = (escena, camara) => {
      this.anotar(false)
      propias.render(escena, camara)
    }
    R.clear = (color, fondo, plantilla) => {
      this.anotar(true)
      clear.call(R, color, fondo, plantilla)
    }
    // These mean canvas units; the renderer takes them for pixels while a target is bound.
    const deLienzo =
      (poner: typeof setViewport): typeof setViewport =>
      (x, y, ancho, alto) => {
        poner.call(R, x, y, ancho, alto)
        const { pantalla } = this
        if (pantalla && R.getRenderTarget() === pantalla) this.atar()
      }
    R.setViewport = deLienzo(setViewport)
    R.setScissor = deLienzo(setScissor)
  }

  /** While `dibujar` runs, a target of the canvas's size stands in for the screen. */
  hacia(lamina: WebGLRenderTarget, dibujar: () => void): void {
    const { R } = this
    const antes = this.desvio
    this.desvio = lamina
    R.setRenderTarget(null)
    try {
      dibujar()
    } finally {
      this.desvio = antes
      R.setRenderTarget(null)
    }
  }

  private anotar(borrado: boolean): void {
    if (!this.capturando || this.R.getRenderTarget() !== this.captura) return
    this.dibujado = true
    this.soloBorrado = borrado
  }

  private get opciones(): OpcionesLamina {
    return this._modo === 'consola' ? { filtro: NearestFilter } : {}
  }

  /** A canvas that has changed its size gets a new target. */
  private medirCaptura(): void {
    const { x, y } = this.R.getDrawingBufferSize(this.tam)
    const ancho = Math.max(1, x)
    const alto = Math.max(1, y)
    if (this.captura?.width === ancho && this.captura.height === alto) return
    this.captura?.dispose()
    const muestras = this.tactil || this._modo === 'consola' ? 0 : 4
    this.captura = crearLamina(ancho, alto, { ...this.opciones, profundidad: true, muestras })
  }

  /** Binds what stands in for the screen, with the canvas's own viewport. */
  private atar(): void {
    const { R } = this
    if (this.capturando) this.medirCaptura()
    const { pantalla } = this
    if (!pantalla) return
    const k = R.getPixelRatio()
    pantalla.viewport.copy(R.getViewport(this.zona)).multiplyScalar(k).round()
    pantalla.scissor.copy(R.getScissor(this.zona)).multiplyScalar(k).round()
    pantalla.scissorTest = R.getScissorTest()
    this.propias.setRenderTarget(pantalla)
  }

  /** Unknown names change nothing. */
  poner(m: string): void {
    if (!esFiltro(m) || m === this._modo) return
    this._modo = m
    GUARDADA.filtro.guardar(m)
    // How they are read depends on the look.
    this.soltarCaptura()
    this.realimentacion.soltar()
    this.oyentes.avisar(m)
  }

  siguiente(d = 1): void {
    const n = FILTROS.length
    this.poner(FILTROS[(((FILTROS.indexOf(this._modo) + d) % n) + n) % n])
  }

  /** Answers a function that ends the listening. */
  alCambiar(f: (m: Filtro) => void): () => void {
    return this.oyentes.agregar(f)
  }

  /** Takes up the stored choice again, when there is one. */
  releer(): void {
    const m = GUARDADA.filtro.elegida()
    if (m !== null) this.poner(m)
  }

  private soltarCaptura(): void {
    // Between the two calls of a frame the renderer still draws into it.
    if (this.capturando) this.terminar()
    this.captura?.dispose()
    this.captura = null
  }

  /** First thing in a frame. */
  empezar(): void {
    this.capturando = false
    if (!blurGuion.actual) this.realimentacion.soltar()
    if (!this.activo) {
      if (this.captura && this._modo === 'ninguno') this.soltarCaptura()
      return
    }
    this.capturando = true
    this.dibujado = false
    this.soloBorrado = false
    this.atar()
  }

  /** Last thing in a frame, also when it failed. */
  terminar(): void {
    const { R, captura } = this
    if (!this.capturando || !captura) return
    if (this.soloBorrado) this.resolver()
    this.capturando = false
    this.propias.setRenderTarget(null)
    // The screen keeps what it had.
    if (!this.dibujado) return
    this.medir(captura)
    const zona = R.getViewport(this.zona)
    const recorta = R.getScissorTest()
    R.setScissorTest(false)
    R.setViewport(0, 0, captura.width / R.getPixelRatio(), captura.height / R.getPixelRatio())
    this.entradas.tFuente.value = captura.texture
    if (blurGuion.actual) this.entradas.tFuente.value = this.desenfocar(captura)
    cubrir(R, this.material(this._modo), this.propias.render)
    R.setViewport(zona)
    R.setScissorTest(recorta)
  }

  private desenfocar(captura: WebGLRenderTarget): Texture {
    const { propias } = this
    const hecho = this.realimentacion.dibujar(
      this.R,
      captura,
      this.material('ninguno'),
      this.opciones,
      propias.setRenderTarget,
      propias.render,
    )
    propias.setRenderTarget(null)
    return hecho
  }

  /** An empty drawing, after which the renderer brings the samples into the texture. */
  private resolver(): void {
    const limpia = this.R.autoClear
    this.R.autoClear = false
    this.propias.render(nada, ojo)
    this.R.autoClear = limpia
  }

  private medir({ width: w, height: h }: WebGLRenderTarget): void {
    const k = aumento(w, h)
    this.entradas.uTam.value.set(w, h)
    this.entradas.uLogica.value.set(w / k, h / k)
    this.entradas.uTiempo.value = (performance.now() - this.inicio) / 1000
  }

  private material(m: Filtro): ShaderMaterial {
    let hecho = this.materiales.get(m)
    if (!hecho) {
      hecho = crearPase({ name: `filtro_${m}`, fragmentShader: SOMBREADORES[m], uniforms: this.entradas })
      this.materiales.set(m, hecho)
    }
    return hecho
  }
}

const nada = new Scene()
const ojo = new PerspectiveCamera()

// The status display over the game: LIFE and O2, radar or alert panel, the fallback pistol's box. For the
// headset it keeps two small canvases with the same content.
import { Ticks } from '../comun/ticks'
import { Animacion, BARRA, MODO_RADAR, type ModoRadar, type Tic } from './animacion'
import { ARCHIVOS, ATLAS, atlasNum, cargarAtlasHud, lienzoDe, type Tinte } from './atlas'
import { BARRA_O2, BARRA_VIDA, barraMenu } from './barra'
import { actualizarOrigenJefes, type Disposicion, disposicionHud, RADAR } from './disposicion'
import { Firma } from './firma'
import { PANEL_BARRIDO, panelEstado } from './panel_estado'
import { type DatosRadar, radarNormal, VERDE, verRadar } from './radar'
import { MEZCLA, Raster } from './raster'

/** The pistol that the rules bring when no weapons module draws its own box. */
export interface ArmaHud {
  icono?: string
  /** Rounds in the magazine and in reserve. */
  balas: number
  reserva: number
  /** Magazine size. */
  cargador?: number
  recargando?: boolean | number
}

/** What one drawn frame shows. Everything but `vida` may be absent. */
export interface DatosHud extends DatosRadar {
  /** Commander's mode: 0 normal, 1 alert, 2 evasion. */
  modo?: number
  /** Alert gauge 0..99.99 in an alert, seconds left in an evasion. */
  tiempo?: number
  /** The count's raw level, 0..256; worked out from `tiempo` when absent. */
  nivelAlerta?: number
  /** Life as a part of its maximum, 0..1. */
  vida: number
  /** Life points of the story level. */
  vidaMax?: number
  /** Oxygen 0..1; null while it is full. */
  o2?: number | null
  arma?: ArmaHud | null
  /** An inventory menu is open: LIFE stays. */
  menuAbierto?: boolean
  /** Chaff is in the air; the script jams the radar. */
  chaff?: boolean
  jamming?: boolean
  /** The script switched the radar off, alert or not. */
  radarApagado?: boolean
  /** No radar while all is calm. */
  sinRadar?: boolean
  /** The photo camera is in hand: no radar at all. */
  camaraFotos?: boolean
  /** Plays an effect by its number. */
  sonar?: (id: number) => void
  /** Nobody sees the page: only the headset's canvases are drawn. */
  sinPantalla?: boolean
}

const VIDA_MAX = 1024
const O2_LLENO = 1024
const CIFRAS: Tinte = [87, 87, 87]
const NEGRO = '#000'
const VELO = 'rgba(0,0,0,.5)'
/** Length of the sweep's green edge. */
const FILO = 24

export class Hud {
  readonly cv: HTMLCanvasElement | null
  readonly ctx: CanvasRenderingContext2D | null
  /** The radar's picture of this frame. */
  radar: HTMLCanvasElement
  /** Headset strip; `versionFranja` counts its redraws. */
  readonly franja: HTMLCanvasElement
  versionFranja = 0
  /** Counts the redraws of `muñeca`. */
  versionMuñeca = 0
  /** Life as it is shown, 0..1, red part included. */
  vidaMostrada = 1
  /** The pictures are there; nothing is drawn before. */
  listo = false
  readonly an = new Animacion()

  private readonly ras = new Raster(RADAR.w, RADAR.h)
  private rasBarrido: Raster | null = null
  /** The map blinks: its picture with the points, and the one without them. */
  private readonly conPuntos = new Lamina()
  private readonly sinPuntos = new Lamina()
  private readonly xMuñeca: CanvasRenderingContext2D
  private conMuñeca = false
  private readonly xFranja: CanvasRenderingContext2D
  private readonly ticks = new Ticks(4)
  private readonly tic: Tic = {
    vida: 0,
    max: VIDA_MAX,
    o2: O2_LLENO,
    modo: MODO_RADAR.normal,
    pedida: false,
    fija: false,
  }
  /** What was drawn last frame, in units: x, y, width, height of each piece. */
  private readonly sucio: number[] = []
  private claveDibujada = ''
  private borde = ''
  /** What each canvas shows: a browser sends a canvas anew whenever somebody draws on it. */
  private readonly enPagina = new Firma()
  private readonly enMuñeca = new Firma()
  private readonly enFranja = new Firma()
  /** Counts the radar's pictures; the one of this frame, and the one that the page shows. */
  private radares = 0
  private radarActual = 0
  private radarVisto = -1

  constructor(cv: HTMLCanvasElement | null) {
    this.cv = cv
    this.ctx = cv?.getContext('2d') ?? null
    this.radar = this.conPuntos.x.canvas
    this.xMuñeca = lienzoDe(144, 80)[1]
    ;[this.franja, this.xFranja] = lienzoDe(224, 30)
  }

  /** Wrist display of the headset, kept up to date once somebody has asked for it. */
  get muñeca(): HTMLCanvasElement {
    this.conMuñeca = true
    return this.xMuñeca.canvas
  }

  async cargar(): Promise<void> {
    this.listo = await cargarAtlasHud()
    if (!this.listo) console.warn(`[hud] no display: ${ARCHIVOS.num} or ${ARCHIVOS.radar} is missing`)
  }

  /** The player was hurt: the label turns red for a moment. */
  daño(): void {
    this.an.dañoPedido = true
  }

  /** One drawn frame, `dt` seconds after the last one. */
  dibujar(d: DatosHud, dt: number): void {
    if (!this.listo || !this.ctx) return
    const D = disposicionHud()
    const { tic, an } = this
    tic.max = d.vidaMax || VIDA_MAX
    tic.vida = Math.max(0, Math.round(Math.max(0, d.vida) * tic.max))
    tic.o2 = Math.max(0, Math.round((d.o2 ?? 1) * O2_LLENO))
    tic.modo = modoRadar(d)
    tic.pedida = d.menuAbierto === true || performance.now() < D.jefeHasta
    tic.fija = D.modo === 'adaptado'
    tic.sonar = d.sonar
    if (an.f === 0) an.paso(tic)
    for (let n = this.ticks.pasar(dt); n > 0; n--) an.paso(tic)
    D.vidaY = an.barra.y
    actualizarOrigenJefes(D)

    const enCalma = tic.modo === MODO_RADAR.normal || tic.modo === MODO_RADAR.jamming
    const hayRadar = !d.camaraFotos && !d.radarApagado && !(d.sinRadar && enCalma)
    if (hayRadar) this.dibujarRadar(d, tic.modo, nivelDe(d))
    if (d.sinPantalla) this.claveDibujada = ''
    else this.dibujarPagina(this.ctx, D, d.arma ?? null, hayRadar)
    if (this.conMuñeca) this.dibujarMuñeca(hayRadar)
    this.dibujarFranja(d.arma ?? null)
    this.vidaMostrada = tic.max ? an.mostrada / tic.max : 1
  }

  dibujarRadar(d: DatosRadar, modo: ModoRadar, nivel: number): void {
    const { an } = this
    const esMapa = modo === MODO_RADAR.normal
    const puntos = !esMapa || an.f % 8 >= 2
    const l = puntos ? this.conPuntos : this.sinPuntos
    l.firma.ver(modo)
    if (esMapa) verRadar(d, l.firma, puntos)
    // The panel is another one in every tick.
    if (!esMapa || an.barrido > 0) {
      l.firma.ver(an.f)
      l.firma.ver(nivel)
    }
    if (l.firma.cambio()) {
      this.pintarLamina(l, d, modo, nivel, puntos)
      l.numero = ++this.radares
    }
    this.radar = l.x.canvas
    this.radarActual = l.numero
  }

  private pintarLamina(l: Lamina, d: DatosRadar, modo: ModoRadar, nivel: number, puntos: boolean): void {
    const { ras, an } = this
    if (modo === MODO_RADAR.normal) {
      radarNormal(d, ras, puntos)
      if (an.barrido > 0) this.barrer(an.barrido - FILO)
    } else {
      ras.limpiar()
      if (ATLAS.idxRadar) panelEstado(ras, ATLAS.idxRadar, an, modo, nivel)
    }
    ras.volcar(l.x)
  }

  /** The box of a pistol: icon, rounds in all, a pip for each one in the magazine. */
  recuadroArma(x: CanvasRenderingContext2D, X: number, Y: number, a: ArmaHud): void {
    const ox = X + 4
    x.fillStyle = NEGRO
    x.fillRect(ox, Y, 47, 1)
    x.fillRect(ox - 4, Y, 14, 20)
    x.fillRect(ox + 45, Y + 1, 2, 19)
    x.fillRect(ox - 4, Y + 20, 51, 9)
    x.fillStyle = VELO
    x.fillRect(ox + 10, Y + 1, 35, 19)
    if (ATLAS.icono) x.drawImage(ATLAS.icono, ox + 20, Y + 3)
    const cifras = atlasNum(CIFRAS)
    const pips = atlasNum()
    if (!cifras || !pips) return
    const total = String(Math.max(0, a.balas + a.reserva))
    for (let n = 0; n < total.length; n++)
      x.drawImage(cifras, 156 + (total.charCodeAt(n) - 48) * 6, 0, 6, 7, ox + n * 6, Y + 11, 6, 7)
    const cargador = a.cargador ?? 12
    for (let n = 0; n < cargador; n++)
      x.drawImage(pips, n < a.balas && !a.recargando ? 216 : 220, 0, 4, 9, ox + 42 - n * 3, Y + 20, 4, 9)
  }

  /** The finished panel slides out to the right behind a green edge; `L` is its width. */
  private barrer(L: number): void {
    const { ras } = this
    if (L >= 0 && ATLAS.idxRadar) {
      const panel = (this.rasBarrido ??= new Raster(RADAR.w, RADAR.h))
      panel.limpiar()
      panelEstado(panel, ATLAS.idxRadar, this.an, PANEL_BARRIDO, 0)
      for (let y = 0; y < RADAR.h; y++) {
        const desde = y * RADAR.w + Math.max(0, RADAR.w - L)
        const hasta = (y + 1) * RADAR.w
        ras.a.set(panel.a.subarray(desde, hasta), desde)
        ras.c.set(panel.c.subarray(desde * 3, hasta * 3), desde * 3)
      }
    }
    const x0 = RADAR.w - FILO - L
    for (let i = 0; i < FILO; i++)
      for (let y = 0; y < RADAR.h; y++)
        ras.pix(x0 + i, y, 0, (VERDE[1] * i) / FILO, (VERDE[2] * i) / FILO, MEZCLA.suma)
  }

  private dibujarPagina(
    x: CanvasRenderingContext2D,
    D: Disposicion,
    arma: ArmaHud | null,
    hayRadar: boolean,
  ): void {
    const { an, tic, sucio, enPagina } = this
    const { canvas } = x
    enPagina.ver(this.claveDibujada === D.clave)
    // A browser may lose what a canvas showed.
    enPagina.ver(an.f >> 7)
    enPagina.ver(hayRadar)
    enPagina.ver(an.barra.estado === BARRA.OCULTA ? null : an.barra.y)
    enPagina.ver(an.barra.o2 ? tic.o2 : -1)
    this.verBarras(enPagina)
    this.verArma(enPagina, arma)
    const { kd } = D
    if (!enPagina.cambio()) {
      if (!hayRadar || this.radarVisto === this.radarActual) return
      // Only guards have moved on the map.
      this.pintarRadar(x, D)
      return
    }
    const w = Math.round(D.iw * D.dpr)
    const h = Math.round(D.ih * D.dpr)
    if (this.claveDibujada !== D.clave || canvas.width !== w || canvas.height !== h) {
      this.claveDibujada = D.clave
      canvas.width = w
      canvas.height = h
    } else {
      x.setTransform(1, 0, 0, 1, 0, 0)
      for (let n = 0; n < sucio.length; n += 4)
        x.clearRect(
          Math.floor(((sucio[n] ?? 0) - 2) * kd),
          Math.floor(((sucio[n + 1] ?? 0) - 2) * kd),
          Math.ceil(((sucio[n + 2] ?? 0) + 4) * kd),
          Math.ceil(((sucio[n + 3] ?? 0) + 4) * kd),
        )
    }
    sucio.length = 0
    x.setTransform(kd, 0, 0, kd, 0, 0)
    x.imageSmoothingEnabled = false
    if (an.barra.estado !== BARRA.OCULTA) {
      const [X, y] = D.vida
      const Y = y + an.barra.y - 16
      // On a narrow phone the whole bar would run below the radar.
      this.barras(x, X, Y, D.largoVida)
      const k = Math.min(1, (D.largoVida * 8) / O2_LLENO)
      if (an.barra.o2) barraMenu(x, X, Y + 12, tic.o2 * k, tic.o2 * k, O2_LLENO * k, BARRA_O2)
      sucio.push(X - 1, Y, Math.max(tic.max, O2_LLENO) / 8 + 2, 26)
    }
    if (hayRadar) {
      const [X, Y] = D.radar
      this.marcoRadar(x, D)
      this.pintarRadar(x, D)
      sucio.push(X - 1, Y - 1, RADAR.w + 2, RADAR.h + 2)
    }
    if (arma) {
      const [X, Y] = D.arma
      this.recuadroArma(x, X, Y, arma)
      sucio.push(X - 2, Y - 1, 56, 32)
    }
    this.ceñir(canvas, D)
  }

  private marcoRadar(x: CanvasRenderingContext2D, { radar: [X, Y] }: Disposicion): void {
    x.fillStyle = NEGRO
    x.fillRect(X - 1, Y - 1, RADAR.w + 2, 1)
    x.fillRect(X - 1, Y + RADAR.h, RADAR.w + 2, 1)
    x.fillRect(X - 1, Y, 1, RADAR.h)
    x.fillRect(X + RADAR.w, Y, 1, RADAR.h)
  }

  private pintarRadar(x: CanvasRenderingContext2D, { radar: [X, Y] }: Disposicion): void {
    this.radarVisto = this.radarActual
    x.clearRect(X, Y, RADAR.w, RADAR.h)
    x.drawImage(this.radar, X, Y)
  }

  /** The browser blends only this part of the canvas with the picture below. */
  private ceñir(canvas: HTMLCanvasElement, { kcss, W, H }: Disposicion): void {
    const { sucio } = this
    let [x0, y0, x1, y1] = [W, H, 0, 0]
    for (let n = 0; n < sucio.length; n += 4) {
      x0 = Math.min(x0, sucio[n])
      y0 = Math.min(y0, sucio[n + 1])
      x1 = Math.max(x1, sucio[n] + sucio[n + 2])
      y1 = Math.max(y1, sucio[n + 1] + sucio[n + 3])
    }
    const px = (u: number) => `${Math.max(0, Math.floor(u * kcss) - 1)}px`
    const borde = `inset(${px(y0)} ${px(W - x1)} ${px(H - y1)} ${px(x0)})`
    if (borde !== this.borde) canvas.style.clipPath = this.borde = borde
  }

  /** LIFE, at most `largo` units long. */
  private barras(x: CanvasRenderingContext2D, X: number, Y: number, largo = 128): void {
    const { an, tic } = this
    const k = Math.min(1, (largo * 8) / tic.max)
    barraMenu(x, X, Y, an.mostrada * k, tic.vida * k, tic.max * k, BARRA_VIDA, an.dañoCuenta > 0)
  }

  private verBarras(f: Firma): void {
    const { an, tic } = this
    f.ver(tic.vida)
    f.ver(an.mostrada)
    f.ver(tic.max)
    f.ver(an.dañoCuenta > 0)
  }

  private verArma(f: Firma, a: ArmaHud | null): void {
    f.ver(a ? (a.icono ?? '') : null)
    f.ver(a?.balas)
    f.ver(a?.reserva)
    f.ver(Boolean(a?.recargando))
  }

  private dibujarMuñeca(hayRadar: boolean): void {
    const { xMuñeca: x, enMuñeca } = this
    enMuñeca.ver(hayRadar ? this.radarActual : -1)
    this.verBarras(enMuñeca)
    if (!enMuñeca.cambio()) return
    this.versionMuñeca++
    x.fillStyle = NEGRO
    x.fillRect(0, 0, 144, 80)
    this.barras(x, 8, 2)
    if (hayRadar) x.drawImage(this.radar, 37, 24)
  }

  private dibujarFranja(a: ArmaHud | null): void {
    const { enFranja } = this
    this.verBarras(enFranja)
    this.verArma(enFranja, a)
    if (!enFranja.cambio()) return
    this.versionFranja++
    this.xFranja.clearRect(0, 0, 224, 30)
    this.barras(this.xFranja, 4, 2)
    if (a) this.recuadroArma(this.xFranja, 168, 0, a)
  }
}

/** A picture of the radar, drawn again only when it would show something new. */
class Lamina {
  // Its pixels are written one by one: a graphics card would only take them to and fro.
  readonly x = lienzoDe(RADAR.w, RADAR.h, { willReadFrequently: true })[1]
  readonly firma = new Firma()
  numero = 0
}

function modoRadar(d: DatosHud): ModoRadar {
  if (d.modo === 1) return MODO_RADAR.alerta
  if (d.modo === 2) return MODO_RADAR.evasion
  return d.chaff || d.jamming ? MODO_RADAR.jamming : MODO_RADAR.normal
}

function nivelDe(d: DatosHud): number {
  if (d.nivelAlerta !== undefined) return d.nivelAlerta
  const t = d.tiempo ?? 0
  return d.modo === 1 ? Math.round((t * 255) / 99.99) : d.modo === 2 ? Math.min(256, Math.round(t * 30)) : 0
}

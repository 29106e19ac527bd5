// The results as text: bullets that run the time down, then the ranking, typed out.
import { ALINEA, NARANJA, NARANJA_OSCURO } from './fuente'
import { tiempoTexto } from './reloj'
import { type Color, SE, type Sonar } from './tipos'

export interface LineaTexto {
  texto: string
  x: number
  y: number
  color: Color
  /** See `ALINEA`. */
  alin: number
  /** Letters that are shown. */
  letras: number
}

export interface Resultados {
  readonly balas: number
  readonly bonif: number
  readonly final: number
  readonly puesto: number
  readonly records: readonly number[]
  readonly formato?: ((v: number) => string) | null | undefined
  readonly sonar: Sonar
}

/** Rest before the first bullet and after the last, in ticks; a bullet takes two. */
const ESPERA = 30
const COLA = 15
const PARPADEO = 15
/** Of a time, typed one a tick. */
const LETRAS = 8
const X = 99
const X_VALOR = 159
const X_CUENTA = 219
/** Where each place of the ranking stands, and the result of this time. */
const PUESTOS = [
  ['1st', 85],
  ['2nd', 97],
  ['3rd', 109],
] as const
const Y_BALAS = 97
const Y_RESULTADO = 133

export class LineasClear {
  /** The lines of this tick; those without text don't count. */
  readonly txt: LineaTexto[] = Array.from({ length: 2 * PUESTOS.length + 2 }, () => ({
    texto: '',
    x: 0,
    y: 0,
    color: NARANJA,
    alin: ALINEA.izq,
    letras: 0,
  }))
  private n = 0
  /** The last count of bullets that was shown. */
  private cuenta = -1

  constructor(
    private readonly d: Resultados,
    /** The bullets are still running. */
    public contando: boolean,
  ) {}

  /** The tick at which all bullets have counted. */
  get finCuenta(): number {
    return 2 * this.d.balas + ESPERA
  }

  /** `t`: ticks since the options came. */
  paso(t: number): void {
    for (const l of this.txt) l.texto = ''
    this.n = 0
    if (this.contando) this.balas(t)
    else this.ranking(t)
  }

  private poner(
    texto: string,
    x: number,
    y: number,
    color = NARANJA,
    letras = Number.POSITIVE_INFINITY,
    alin: number = ALINEA.izq,
  ): void {
    const l = this.txt[this.n++]
    if (l) Object.assign(l, { texto, x, y, color, letras, alin })
  }

  private balas(t: number): void {
    const { balas, bonif, final, sonar } = this.d
    const u = Math.max(0, t - ESPERA)
    const q = Math.max(0, balas - Math.floor(u / 2))
    if (q !== this.cuenta && u) sonar(SE.BALA)
    this.cuenta = q
    this.poner('bullet   X', X, Y_BALAS)
    this.poner(String(q), X_CUENTA, Y_BALAS, NARANJA, Number.POSITIVE_INFINITY, ALINEA.der)
    this.poner('record', X, Y_RESULTADO)
    this.poner(tiempoTexto(final + bonif * q, final), X_VALOR, Y_RESULTADO)
    if (balas - Math.floor((u + 1) / 2) < -COLA) this.contando = false
  }

  private ranking(t: number): void {
    const { puesto, records, final, sonar } = this.d
    const letras = Math.min(t, LETRAS)
    const apagada = Math.floor(t / PARPADEO) % 2 === 0
    if (puesto < PUESTOS.length && (t + PARPADEO) % (2 * PARPADEO) === 0) sonar(SE.RECORD)
    for (const [n, [nombre, y]] of PUESTOS.entries())
      if (n !== puesto || !apagada) this.fila(nombre, y, records[n] ?? 0, letras)
    this.fila('record', Y_RESULTADO, final, letras)
  }

  /** Times that nobody has played are darker. */
  private fila(nombre: string, y: number, valor: number, letras: number): void {
    const v = Math.abs(valor)
    this.poner(nombre, X, y)
    const { formato } = this.d
    this.poner(
      formato ? formato(v) : tiempoTexto(v),
      X_VALOR,
      y,
      valor > 0 ? NARANJA : NARANJA_OSCURO,
      letras,
    )
  }
}

// One voice of the sound chip: reads sample blocks from the sample memory at a pitch rate and shapes them
// with an envelope.
import { BYTES_BLOQUE, decodificarBloque, MUESTRAS_BLOQUE } from './adpcm'

export const RAM = 0x80000

const FIN = 1
const REPITE = 2
const INICIO_BUCLE = 4

const NIVEL_MAX = 0x7fff
/** Above this level an exponential rise slows down. */
const FRENO = 0x6000

export const FASE = { ataque: 0, caida: 1, sosten: 2, final: 3 } as const

export class Voz {
  on = false
  /** 0x4000 would be unity. */
  volL = 0
  volR = 0
  /** 0x1000 is one source sample for each output sample. */
  pitch = 0x1000
  start = 0
  /** Modes: 1 linear up, 3 linear down, 5 exponential up, 7 exponential down. Larger rates are slower. */
  amode = 1
  ar = 0
  dr = 0
  smode = 3
  sr = 0
  sl = 0
  rmode = 3
  rr = 0

  addr = 0
  loop = 0
  cnt = 0
  fl = 0
  fase: number = FASE.ataque
  nivel = 0
  envCiclos = 0
  prev = 0
  cur = 0
  primero = true
  /** The current block; its last two samples are the next block's history. */
  private readonly buf = new Int16Array(MUESTRAS_BLOQUE)
  private bi = MUESTRAS_BLOQUE
  private readonly una = new Float64Array(1)
  /** The envelope's present step: taken every `ciclos` samples until the level reaches `meta`. */
  private readonly env = { sube: true, meta: 0, ciclos: 1, paso: 0, proporcional: false, frena: 0 }

  constructor(private readonly ram: Uint8Array) {}

  keyOn(): void {
    this.on = true
    this.addr = this.loop = this.start
    this.cnt = 0
    this.buf.fill(0)
    this.bi = MUESTRAS_BLOQUE
    this.fase = FASE.ataque
    this.nivel = 0
    this.envCiclos = 0
    this.prev = this.cur = 0
    this.primero = true
  }

  keyOff(): void {
    if (!this.on || this.fase === FASE.final) return
    this.fase = FASE.final
    this.envCiclos = 0
  }

  callar(): void {
    this.on = false
    this.nivel = 0
  }

  /** The next output sample, in the range of 16 bits. */
  render(): number {
    this.llenar(this.una, 0, 1)
    return this.una[0]!
  }

  /** Output samples into `salida[ini..fin)`; silence once the sound has ended. */
  llenar(salida: Float64Array, ini: number, fin: number): void {
    const { buf, env } = this
    const paso = Math.min(this.pitch, 0x3fff)
    let { cnt, prev, cur, bi, nivel, envCiclos } = this
    this.prepararFase()
    let i = ini
    for (; i < fin && this.on; i++) {
      cnt += paso
      while (cnt >= 0x1000) {
        cnt -= 0x1000
        prev = cur
        if (bi === MUESTRAS_BLOQUE) {
          if (!this.bloque()) break
          bi = 0
        }
        cur = buf[bi++]!
      }
      if (!this.on) break
      const s = prev + ((cur - prev) * cnt) / 0x1000
      if (++envCiclos >= env.ciclos) {
        envCiclos = 0
        nivel += env.proporcional ? (env.paso * nivel) >> 15 : env.paso
        nivel = Math.max(0, Math.min(NIVEL_MAX, nivel))
        if (env.frena && nivel > FRENO) env.ciclos = env.frena
      }
      if (env.sube ? nivel >= env.meta : nivel <= env.meta) {
        if (this.fase === FASE.final) this.callar()
        else this.fase++
        this.nivel = nivel
        this.prepararFase()
      }
      salida[i] = (s * nivel) / 0x8000
    }
    salida.fill(0, i, fin)
    this.cnt = cnt
    this.prev = prev
    this.cur = cur
    this.bi = bi
    this.nivel = this.on ? nivel : 0
    this.envCiclos = envCiclos
  }

  /** Decodes the next block; a block's flags act once its last sample is used up. False: the sound ended. */
  private bloque(): boolean {
    if (!this.primero && this.fl & FIN) {
      if (!(this.fl & REPITE)) {
        this.callar()
        return false
      }
      this.addr = this.loop
    }
    this.primero = false
    const a = this.addr & (RAM - BYTES_BLOQUE)
    this.fl = this.ram[a + 1]!
    if (this.fl & INICIO_BUCLE) this.loop = a
    decodificarBloque(this.ram, a, this.buf, 0, this.buf[27]!, this.buf[26]!)
    this.addr = a + BYTES_BLOQUE
    return true
  }

  /** The envelope's numbers for the present phase; registers may have changed since the last tick. */
  private prepararFase(): void {
    switch (this.fase) {
      case FASE.ataque:
        this.prepararPaso(this.ar, true, this.amode === 5, NIVEL_MAX)
        break
      case FASE.caida:
        this.prepararPaso(this.dr << 2, false, true, (this.sl + 1) * 0x800)
        break
      case FASE.sosten: {
        const baja = this.smode === 3 || this.smode === 7
        this.prepararPaso(this.sr, !baja, this.smode >= 5, baja ? -1 : NIVEL_MAX + 1)
        break
      }
      default:
        this.prepararPaso(this.rr << 2, false, this.rmode === 7, 0)
    }
  }

  private prepararPaso(ritmo: number, sube: boolean, exponencial: boolean, meta: number): void {
    const { env } = this
    const corrimiento = ritmo >> 2
    const resto = ritmo & 3
    env.sube = sube
    env.meta = meta
    env.ciclos = corrimiento > 11 ? 1 << (corrimiento - 11) : 1
    env.paso = (sube ? 7 - resto : resto - 8) << (corrimiento < 11 ? 11 - corrimiento : 0)
    env.proporcional = exponencial && !sube
    env.frena = exponencial && sube ? env.ciclos * 4 : 0
    if (env.frena && this.nivel > FRENO) env.ciclos = env.frena
  }
}

// What the sound chip costs, and whether the sample game's music sounds as it was written.
import { ondaDe } from '../muestra/sonido/banco'
import { F, type Fuente, instrumentoDe } from '../muestra/sonido/bancos'
import { CANCIONES } from '../muestra/sonido/canciones'
import { altura, chipListo, grabarCancion, segundosDePaso } from '../muestra/sonido/grabar'
import { type Cancion, cancion } from '../muestra/sonido/partitura'
import { HZ, TICK } from '../visor/spu-worklet'

const BLOQUE = 128
const BLOQUE_US = (BLOQUE / HZ) * 1e6

/** Time of one block and bytes that it leaves behind, with `n` lasting notes of real instruments. */
function costo(n: number): { us: number; bytes: number } {
  const chip = chipListo()
  const tonos = [F.cuerdas, F.coro, F.bajo, F.metales, F.flauta]
  for (const [i, v] of chip.voces.slice(0, n).entries()) {
    const ins = chip.drv.voces[tonos[i % tonos.length]!]!
    v.start = ins.addr
    v.volL = v.volR = 0x800
    v.pitch = 0x800 + 150 * i
    v.sl = 15
    v.sr = 0x7f
    v.keyOn()
  }
  const salidas = [2, 1, 1, 1, 1, 1, 1, 1, 1].map(c =>
    Array.from({ length: c }, () => new Float32Array(BLOQUE)),
  )
  const correr = (bloques: number) => {
    for (let i = 0; i < bloques; i++) chip.process(salidas)
  }
  correr(4000)
  const antes = process.memoryUsage().heapUsed
  correr(2000)
  const bytes = (process.memoryUsage().heapUsed - antes) / 2000
  let us = Number.POSITIVE_INFINITY
  for (let vez = 0; vez < 5; vez++) {
    const t = performance.now()
    correr(2000)
    us = Math.min(us, ((performance.now() - t) * 1000) / 2000)
  }
  return { us, bytes }
}

/** Renders each track alone and looks for its notes by their pitch; octaves count as the same note. */
function notas(c: Cancion, seg: number): { escritas: number; halladas: number; cents: number } {
  const r = { escritas: 0, halladas: 0, cents: 0 }
  const segundos = (pasos: number) => segundosDePaso(c, pasos) - segundosDePaso(c, 0)
  for (const pista of c.pistas) {
    const largas = pista.escritas.filter(n => segundos(n.largo) > 0.2 && segundos(n.en + n.largo) < seg)
    if (!largas.length) continue
    const [izq, der] = grabarCancion({ ...c, pistas: [pista] }, seg + 0.2)
    const mono = izq.map((v, i) => v + der[i]!)
    const lejos = largas.map(n => {
      const dura = Math.min(segundos(n.largo), 2)
      const h = altura(mono, segundosDePaso(c, n.en) + dura * 0.3, Math.min(0.15, dura * 0.3))
      return h === null ? null : ((((h - n.midi + 6) % 12) + 12) % 12) - 6
    })
    // Wind has no pitch at all, and isn't meant to.
    if (lejos.every(l => l === null)) continue
    for (const l of lejos) {
      r.escritas++
      if (l === null || Math.abs(l) > 0.5) continue
      r.halladas++
      r.cents = Math.max(r.cents, Math.abs(l) * 100)
    }
  }
  return r
}

/** The sharpest corner where a lasting wave returns to its start, against the sharpest one within it. */
function costura(nombre: Fuente): number {
  const ins = instrumentoDe[nombre]
  const { x, hz } = ondaDe(ins)
  const [izq] = grabarCancion(
    cancion(255, p => p.instrumento(F[nombre]).volumen(255).toque(127, 100).notas('C4:40 _:40')),
    6,
  )
  const vuelta = ((x.length / hz) * HZ) / 2 ** ((60 - ins.nota) / 12)
  // The note begins with the second tick; its attack is left out.
  const cerca = 200
  let dentro = 0
  let junta = 0
  for (let i = 2 * HZ; i < izq.length - 2; i++) {
    const esquina = Math.abs(izq[i]! - 2 * izq[i + 1]! + izq[i + 2]!)
    const desde = (i - TICK) % vuelta
    if (desde < cerca || desde > vuelta - cerca) junta = Math.max(junta, esquina)
    else dentro = Math.max(dentro, esquina)
  }
  return junta / dentro
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  for (const n of [0, 10, 21]) {
    const { us, bytes } = costo(n)
    r[`block of 128 frames, ${n} voices: µs`] = Number(us.toFixed(1))
    r[`block of 128 frames, ${n} voices: % of its length`] = Number(((us / BLOQUE_US) * 100).toFixed(2))
    r[`block of 128 frames, ${n} voices: bytes allocated`] = Math.max(0, Math.round(bytes))
  }
  for (const [archivo, canciones] of Object.entries(CANCIONES)) {
    for (const [nombre, hacer] of Object.entries(canciones)) {
      const c = hacer()
      const [izq, der] = grabarCancion(c, 10)
      let pico = 0
      for (const x of [izq, der]) for (const v of x) pico = Math.max(pico, Math.abs(v))
      const n = notas(c, 10)
      r[`song ${archivo}/${nombre}`] =
        `peak ${pico.toFixed(2)}, ${n.halladas} of ${n.escritas} notes found, worst ${n.cents.toFixed(0)} cents off`
    }
  }
  const lastantes = (Object.keys(instrumentoDe) as Fuente[]).filter(n => instrumentoDe[n].bucle)
  const peor = lastantes.map(n => ({ n, c: costura(n) })).sort((a, b) => b.c - a.c)[0]!
  r['loop points: sharpest corner against the rest of the wave'] = `${peor.c.toFixed(2)} (${peor.n})`
  return r
}

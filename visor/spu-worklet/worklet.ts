// Entry of the audio thread: one sound chip, driven by the audio graph, and the graph's last stage.
import { Limitador } from './limitador'
import { type MensajeChip, SPU } from './spu'

/** Frames that the audio graph asks for at once. */
const BLOQUE = 128

declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(nombre: string, clase: new () => AudioWorkletProcessor): void

class Procesador extends AudioWorkletProcessor {
  private readonly chip = new SPU(m => this.port.postMessage(m))

  constructor() {
    super()
    this.port.onmessage = (e: MessageEvent<MensajeChip>) => this.chip.mensaje(e.data)
  }

  process(_entradas: Float32Array[][], salidas: Float32Array[][]): boolean {
    this.chip.process(salidas)
    return true
  }
}

class Salida extends AudioWorkletProcessor {
  private readonly limitador = new Limitador(BLOQUE)

  process(entradas: Float32Array[][], salidas: Float32Array[][]): boolean {
    this.limitador.process(entradas[0] ?? [], salidas[0] ?? [])
    return true
  }
}

registerProcessor('qvr-spu', Procesador)
registerProcessor('qvr-salida', Salida)

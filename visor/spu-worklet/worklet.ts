// Entry of the audio thread: one sound chip, driven by the audio graph.
import { type MensajeChip, SPU } from './spu'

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

registerProcessor('qvr-spu', Procesador)

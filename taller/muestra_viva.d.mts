/*
 * Types the sample pack's follower, whose promise yields the worker to terminate.
 */
import type { EventEmitter } from 'node:events'
import type { Worker } from 'node:worker_threads'

export function seguirMuestra(op: {
  vigia: EventEmitter
  alCambiar: () => void
  decir?: (texto: string) => void
  raiz?: string
  carpeta?: string
}): Promise<Worker>

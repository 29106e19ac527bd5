// Who wants to know of one kind of change. A listener that fails is told of in the log; the others still hear.
import { mensajeDe, registrarError } from './registro'

export class Oyentes<T> {
  private readonly todos = new Set<(v: T) => void>()

  constructor(private readonly etiqueta: string) {}

  /** Answers a function that ends the listening. */
  agregar(f: (v: T) => void): () => void {
    this.todos.add(f)
    return () => void this.todos.delete(f)
  }

  avisar(v: T): void {
    for (const f of this.todos) {
      try {
        f(v)
      } catch (e) {
        registrarError(this.etiqueta, mensajeDe(e))
      }
    }
  }
}

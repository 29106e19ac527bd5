// The photo album as a guest of the catalogue's title: it finds what it knows of its own title here.
import type { Pantalla } from '../album'
import type { Foto } from '../fotos'
import type { Boton, Punto, Recursos, Textura } from '../titulo'

export interface Casa {
  R: Recursos
  se(id: number): void
  cursor(fb: Textura, x: number, y: number, w: number, h: number, brillo?: number, modo?: number): void
  fotosAlbum: (() => Foto[]) | null
}

export class Huesped {
  private constructor(
    readonly pantalla: Pantalla,
    /** What was pressed, for the album's next tick. */
    readonly pulsadas: (Boton | Punto)[],
  ) {}

  /** Rejects when the album's pieces can't be had. */
  static async abrir(casa: Casa): Promise<Huesped> {
    const { Pantalla } = await import('../album')
    const pulsadas: (Boton | Punto)[] = []
    const sacar = <T extends Boton | Punto>(es: (p: Boton | Punto) => p is T): T | null => {
      const i = pulsadas.findIndex(es)
      const p = i < 0 ? undefined : pulsadas.splice(i, 1)[0]
      return p !== undefined && es(p) ? p : null
    }
    const pantalla = new Pantalla({
      ...casa,
      pulsadas,
      pulsado: (...botones) => sacar((p): p is Boton => typeof p === 'string' && botones.includes(p)),
      tomarToque: () => sacar((p): p is Punto => typeof p !== 'string'),
      // Nothing but clicks reaches the rooms' screens.
      _hover: () => null,
    })
    await pantalla.cargar()
    return new Huesped(pantalla, pulsadas)
  }
}

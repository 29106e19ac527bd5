// A player in a box fools a device as long as the box neither moves nor turns while it is watched.
import { Vector3 } from 'three'
import type { InfoOrvek } from './tipos'

/** A box that has gone further than this has moved, mm. */
const QUIETA = 50

export class MemoriaCaja {
  /** He was in view at the last look. */
  visto = false
  /** Box and heading when it was first seen. */
  readonly pos = new Vector3()
  rot = 0

  olvidar(): false {
    this.visto = false
    return false
  }

  /** He is in view: true when all that one sees is a box that stands still. */
  engaña({ mov, dir }: InfoOrvek): boolean {
    if (!this.visto) {
      this.pos.copy(mov)
      this.rot = dir
      this.visto = true
      return true
    }
    return this.pos.distanceTo(mov) < QUIETA && this.rot === dir
  }
}

// A headset for a page that has none: goes into it before its own scripts, and is worked through `casco`.
import { readFileSync } from 'node:fs'

export const EMULADO = `${readFileSync(new URL('../node_modules/iwer/build/iwer.min.js', import.meta.url), 'utf8')}
  globalThis.casco = new IWER.XRDevice(IWER.metaQuest3, { stereoEnabled: true })
  casco.installRuntime({ forceInstall: true })
  {
    // The emulated headset takes a transform for the matrix that it holds.
    const { prototype } = XRReferenceSpace
    const { getOffsetReferenceSpace } = prototype
    prototype.getOffsetReferenceSpace = function (t) {
      return getOffsetReferenceSpace.call(this, t.matrix)
    }
  }`

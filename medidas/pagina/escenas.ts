// What the benchmark of the scenes runs in its page.
export { WebGLRenderer } from 'three'
export { Demo } from '../../visor/demo'

// The looks of the screen: their names, and the arithmetic that each does for a pixel.

import { FILTROS } from '../comun/guardadas'

export { FILTROS }
/**
 * Derived from the list, so a name added there fails to compile until the three records below have
 * an entry for it.
 */
export type Filtro = (typeof FILTROS)[number]

export const NOMBRES_FILTRO: Record<Filtro, string> = {
  ninguno: 'ninguno',
  consola: 'consola',
  crt: 'CRT',
  tv: 'TV vieja',
}

export const FILTROS_EN: Record<Filtro, string> = {
  ninguno: 'none',
  consola: 'console',
  crt: 'CRT',
  tv: 'old TV',
}

export const esFiltro = (v: unknown): v is Filtro => FILTROS.some(f => f === v)

/** Dither of the console's graphics chip, row by row from the top, in 255ths. */
export const TRAMA = [-4, 0, -3, 1, 2, -2, 3, -1, -3, 1, -4, 0, 3, -1, 2, -2] as const

/** Canvas pixels for each pixel of the console's picture, which has 240 lines, or 320 columns when it is upright. */
export const aumento = (w: number, h: number): number => Math.max(1, Math.min(w / 320, h / 240))

/**
 * Goes in front of each look's own code. `bordes` is 1 at the centre (16 × 0.5⁴) and 0 on the
 * edges; `max` keeps a negative base out of `pow`, where the result is undefined.
 */
const COMUN = /* glsl */ `
uniform sampler2D tFuente;
uniform vec2 uTam;
uniform vec2 uLogica;
uniform float uTiempo;
varying vec2 vUv;

vec3 fuente(vec2 uv) {
  return texture2D(tFuente, uv).rgb;
}

float bordes(vec2 uv, float suave) {
  return pow(max(16.0 * uv.x * uv.y * (1.0 - uv.x) * (1.0 - uv.y), 0.0), suave);
}
`

/**
 * Also the copy with which the script blur takes in the captured picture, whatever look is chosen.
 */
const COPIA = /* glsl */ `
void main() {
  gl_FragColor = vec4(fuente(vUv), 1.0);
}
`

/**
 * Cuts each channel to 32 steps after the dither: 103 becomes 12 where -4 is added and 13 where 3
 * is. The clamp catches 255 + 3, which would give step 32, and 0 - 4. Rows are counted from the
 * top because `vUv.y` grows upwards. `toFixed` is needed since GLSL ES takes no integers for
 * floats.
 */
const CONSOLA = /* glsl */ `
const float TRAMA[16] = float[16](${TRAMA.map(n => n.toFixed(1)).join(', ')});

void main() {
  vec2 p = floor(vUv * uLogica);
  vec3 c = fuente((p + 0.5) / uLogica) * 255.0;
  ivec2 q = ivec2(p.x, ceil(uLogica.y) - 1.0 - p.y) & 3;
  gl_FragColor = vec4(clamp(floor((c + TRAMA[q.y * 4 + q.x]) / 8.0), 0.0, 31.0) / 31.0, 1.0);
}
`

/**
 * The bend leaves the middle of each edge in place and pushes the corners out to about 1.01 and
 * 1.02, where they turn black. Halfway between rows a dark picture keeps 0.52 of its light, a
 * white one 0.67. The mask needs 2.5 canvas pixels per picture pixel: 1280 × 960 has 4, 640 × 480
 * only 2.
 */
const CRT = /* glsl */ `
void main() {
  vec2 t = vUv * 2.0 - 1.0;
  vec2 dobla = abs(t.yx) / vec2(6.5, 5.0);
  vec2 uv = (t + t * dobla * dobla) * 0.5 + 0.5;
  if (uv.x < 0.0 || uv.x > 1.0 || uv.y < 0.0 || uv.y > 1.0) {
    gl_FragColor = vec4(0.0, 0.0, 0.0, 1.0);
    return;
  }
  float y = uv.y * uLogica.y;
  float f = fract(y) - 0.5;
  float yc = (floor(y) + 0.5) / uLogica.y;
  float dx = 0.5 / uLogica.x;
  vec3 c = (fuente(vec2(uv.x - dx, yc)) + 2.0 * fuente(vec2(uv.x, yc)) + fuente(vec2(uv.x + dx, yc))) / 4.0;
  // The beam is wider on bright rows.
  float s = 0.2 + 0.14 * dot(c, vec3(0.299, 0.587, 0.114));
  c *= 0.5 + 0.5 * exp(-0.5 * f * f / (s * s));
  // With fewer canvas pixels for each one of the picture the mask would only make patterns.
  if (uTam.x / uLogica.x >= 2.5) {
    int punto = int(gl_FragCoord.x) % 3;
    c *= punto == 0 ? vec3(1.1, 0.86, 0.86) : punto == 1 ? vec3(0.86, 1.1, 0.86) : vec3(0.86, 0.86, 1.1);
  }
  gl_FragColor = vec4(clamp(c * 1.22 * bordes(uv, 0.18), 0.0, 1.0), 1.0);
}
`

/**
 * GLSL fills matrices by columns, so brightness is 0.299 R + 0.587 G + 0.114 B. Colour is gathered
 * from 4.2 pixels left to 2.2 right, and dividing by `suma` keeps its strength.
 */
const TV = /* glsl */ `
const mat3 A_YIQ = mat3(0.299, 0.596, 0.211, 0.587, -0.274, -0.523, 0.114, -0.322, 0.312);
const mat3 A_RGB = mat3(1.0, 1.0, 1.0, 0.956, -0.272, -1.106, 0.621, -0.647, 1.703);

vec3 yiq(float x, float y) {
  return A_YIQ * fuente(vec2(x, y));
}

void main() {
  float y = vUv.y * uLogica.y;
  float f = fract(y) - 0.5;
  float yc = (floor(y) + 0.5) / uLogica.y;
  float dx = 1.0 / uLogica.x;
  float brillo = 0.5 * yiq(vUv.x, yc).x
    + 0.25 * (yiq(vUv.x - 0.6 * dx, yc).x + yiq(vUv.x + 0.6 * dx, yc).x);
  // Colour comes a pixel late and smeared.
  vec2 color = vec2(0.0);
  float suma = 0.0;
  for (int i = -2; i <= 2; i++) {
    float k = float(i);
    float peso = exp(-0.35 * k * k);
    color += peso * yiq(vUv.x - (1.6 * k + 1.0) * dx, yc).yz;
    suma += peso;
  }
  vec3 c = A_RGB * vec3(brillo, color * 1.1 / suma);
  c *= 0.86 + 0.14 * cos(6.2831853 * f);
  vec2 p = gl_FragCoord.xy + fract(uTiempo) * 97.0;
  c += (fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453) - 0.5) * 0.045;
  gl_FragColor = vec4(clamp(c * 1.06 * bordes(vUv, 0.12), 0.0, 1.0), 1.0);
}
`

export const SOMBREADORES: Record<Filtro, string> = {
  ninguno: COMUN + COPIA,
  consola: COMUN + CONSOLA,
  crt: COMUN + CRT,
  tv: COMUN + TV,
}

// The shader code that darkens a stage's materials by the maps of shadows, for n of them. `uniformes.ts` writes what it
// reads of each map: the way from the world to the map's box, and four columns.
import { FIN } from './sombras'

/**
 * Belongs outside main, as it declares what VERTICE_PUNTO fills. Map i takes two matrices: 2 * i
 * leads from the world to its box and 2 * i + 1 holds its columns, so two maps make uSombra[4]
 * with the ways at 0 and 2. FRAGMENTO declares both arrays again, and their sizes must agree or
 * the program won't link. n must be at least 1, as GLSL has no empty arrays.
 */
export const VERTICE = (n: number) => /* glsl */ `
uniform mat4 uSombra[${2 * n}];
varying vec3 vSombra[${n}];
`

/**
 * Belongs inside main, once `transformed` has its last value: a vertex moved later would leave its
 * shadow behind. The matrices apply from the innermost outwards, and the map's comes last because
 * it starts from the world. Only xyz is handed on, so a map's matrix must keep w at 1, as a
 * parallel projection does.
 */
export const VERTICE_PUNTO = (n: number) => /* glsl */ `
vec4 puntoSombra = vec4(transformed, 1.0);
#ifdef USE_BATCHING
  puntoSombra = batchingMatrix * puntoSombra;
#endif
#ifdef USE_INSTANCING
  puntoSombra = instanceMatrix * puntoSombra;
#endif
puntoSombra = modelMatrix * puntoSombra;
for (int i = 0; i < ${n}; i++) vSombra[i] = (uSombra[2 * i] * puntoSombra).xyz;
`

/**
 * GLSL ES 3.00 doesn't let a loop variable choose a sampler from an array, so each map gets a
 * sampler and a call of its own. For n = 2 the calls read uSombraMap0 and uSombraMap1, and their
 * factors multiply. The last `n` in those calls is shader text, the face's normal, not this count.
 */
const mapas = (n: number, linea: (i: number) => string) =>
  Array.from({ length: n }, (_, i) => linea(i)).join('\n')

// Every read names level 0: reads that need derivatives would make drivers flatten all branches around them.
export const FRAGMENTO = (n: number) => /* glsl */ `
uniform float uSombraDebug;
uniform float uSombraEncima;
uniform mat4 uSombra[${2 * n}];
${mapas(n, i => `uniform sampler2D uSombraMap${i};`)}
/** The place in each map's box, whose sides are at -1 and 1. */
varying vec3 vSombra[${n}];

/** Columns of map i: the box's middle and the shadow's strength; half its size and that of a texel; the light and the
    metres between the nearest and the farthest depth; half its size in metres. */
#define CENTRO(i) uSombra[2 * (i) + 1][0]
#define MEDIO(i) uSombra[2 * (i) + 1][1]
#define LUZ(i) uSombra[2 * (i) + 1][2]
#define METROS(i) uSombra[2 * (i) + 1][3]

float hondoSombra(sampler2D mapa, vec2 uv) {
  return unpackRGBAToDepth(textureLod(mapa, uv, 0.0));
}

/** 0 in the light, 1 in the darkest shadow. */
float taparSombra(sampler2D mapa, vec3 p, float texel, float rango) {
  float z = p.z - 0.0012;
  float suma = 0.0;
  float tapan = 0.0;
  for (int i = 0; i < 4; i++) {
    vec2 esquina = vec2(float(i % 2), float(i / 2)) * 3.0 - 1.5;
    float h = hondoSombra(mapa, p.xy + esquina * texel);
    if (h < z) {
      suma += h;
      tapan += 1.0;
    }
  }
  float oscuro = 0.0;
  if (tapan > 0.5) {
    // Metres from the body to this surface: the further, the softer, until the shadow dies out.
    float dist = (z - suma / tapan) * rango;
    float radio = clamp(0.7 + 2.2 * dist, 0.7, 4.0) * texel;
    for (int i = 0; i < 9; i++) {
      vec2 paso = vec2(float(i % 3), float(i / 3)) - 1.0;
      oscuro += step(hondoSombra(mapa, p.xy + paso * radio), z);
    }
    oscuro *= (1.0 - smoothstep(1.0, ${FIN.toFixed(1)}, dist)) * (1.0 - 0.35 * smoothstep(0.2, 1.4, dist)) / 9.0;
  }
  return oscuro;
}

/** Of all maps, whichever way the face is turned. */
float oscuros = 0.0;

/** n is the normal of the face that is seen. */
float sombra(sampler2D mapa, int i, vec3 n) {
  float f = 1.0;
  vec3 a = abs(vSombra[i]);
  if (max(max(a.x, a.y), a.z) < 1.0) {
    // A thin wall doesn't show, on its far side, who stands before it.
    float cara = smoothstep(0.0, 0.12, dot(n, LUZ(i).xyz));
    float oscuro = taparSombra(mapa, vSombra[i] * MEDIO(i).xyz + CENTRO(i).xyz, MEDIO(i).w, LUZ(i).w);
    oscuros += oscuro;
    f -= CENTRO(i).w * cara * oscuro;
  }
  return f;
}

vec3 conSombra(vec3 color) {
  vec3 m = vSombra[0] * METROS(0).xyz;
  vec3 n = cross(dFdx(m), dFdy(m));
  n /= max(length(n), 1e-12);
  float f = 1.0;
${mapas(n, i => `  f *= sombra(uSombraMap${i}, ${i}, n);`)}
  // Without a shadow the picture is right already, and another face that lies here may not be drawn again.
  if (oscuros == 0.0 && uSombraEncima > 0.5 && uSombraDebug < 0.5) discard;
  return uSombraDebug > 0.5 ? vec3(vSombra[0].xy * MEDIO(0).xy + CENTRO(0).xy, f) : color * f;
}
`

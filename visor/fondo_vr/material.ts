// The backdrop's pixel program: whole numbers of five bits, as its canvas reckons them, for a screen, for a sphere round
// the headset and for a panel.
import { DoubleSide, NoBlending, ShaderMaterial, type Texture, Vector2, Vector3 } from 'three'
import { ALTO, ALTO_DER, FILAS_EXTRA, TRAMA } from './lienzo'

/** Where a pixel of the backdrop comes from. */
export const VISTA = { pantalla: 0, esfera: 1, panel: 2 } as const

/** Half the frame, in its pixels. */
export const MEDIO = new Vector2(160, 112)
/** Half the frame in the view: tangent of its width, and what a pixel up or down measures. */
const ANCHO_VISTA = Math.atan(0.5)
const LEJOS = 290
/** Nobody looks for the backdrop straight above. */
const CENIT = 1.3

/** What the backdrop shows now: one record for all its materials. */
export const nuevosValores = () => ({
  uIzq: { value: null as Texture | null },
  uDer: { value: null as Texture | null },
  /** Left edges of the strip's pictures, and which ones they are. */
  uX: { value: new Vector3() },
  uCual: { value: new Vector3() },
  uTinte: { value: new Vector3() },
  uColor: { value: new Vector3() },
  uPaso: { value: 0 },
  uVR: { value: 0 },
  uTira: { value: true },
  uCapa: { value: true },
  uBrillo: { value: 1 },
  /** Half of what a screen shows, in pixels of the frame. */
  uMedio: { value: MEDIO.clone() },
})
export type Valores = ReturnType<typeof nuevosValores>

const VERTICE = /* glsl */ `
uniform int uVista;
uniform vec2 uMedio;
varying vec3 vPunto;
void main() {
  if (uVista == ${VISTA.pantalla}) {
    vPunto = vec3(position.x * uMedio.x, -position.y * uMedio.y, 0.0);
    gl_Position = vec4(position.xy, 1.0, 1.0);
    return;
  }
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  if (uVista == ${VISTA.panel}) {
    vPunto = vec3((uv.x * 2.0 - 1.0) * ${MEDIO.x.toFixed(1)}, (1.0 - uv.y * 2.0) * ${MEDIO.y.toFixed(1)}, 0.0);
  } else {
    vPunto = position;
    gl_Position.z = gl_Position.w;
  }
}
`

const FRAGMENTO = /* glsl */ `
uniform int uVista;
uniform sampler2D uIzq;
uniform sampler2D uDer;
uniform ivec3 uX;
uniform ivec3 uCual;
uniform ivec3 uTinte;
uniform ivec3 uColor;
uniform int uPaso;
uniform int uVR;
uniform bool uTira;
uniform bool uCapa;
uniform float uBrillo;
varying vec3 vPunto;

const int TRAMA[16] = int[16](${TRAMA.join(', ')});

ivec2 pixel() {
  if (uVista != ${VISTA.esfera}) return ivec2(floor(vPunto.xy));
  vec3 d = normalize(vPunto);
  float alto = clamp(asin(clamp(d.y, -1.0, 1.0)), -${CENIT}, ${CENIT});
  return ivec2(floor(vec2(
    atan(d.x, -d.z) * ${(MEDIO.x / ANCHO_VISTA).toFixed(5)},
    -tan(alto) * ${LEJOS.toFixed(1)}
  )));
}

// Down, also below zero.
int entre(int a, int b) {
  return a >= 0 ? a / b : -((b - 1 - a) / b);
}

// Rows above and below the frame show it mirrored: each picture would end there in a row of its own.
int espejo(int y) {
  y += ${ALTO / 2};
  y -= entre(y, ${2 * ALTO}) * ${2 * ALTO};
  return min(y, ${2 * ALTO - 1} - y) - ${ALTO / 2};
}

// Five bits a channel; last 1 when the texel adds light, 0 when it covers, -1 when there is none.
ivec4 texel(int cual, int u, int v) {
  int alto = cual == 0 ? ${ALTO} : ${ALTO_DER};
  if (cual == 1) v += ${FILAS_EXTRA} - uVR;
  if (u < 0 || u > 159 || v < 0 || v >= alto) return ivec4(-1);
  vec3 t = cual == 0 ? texelFetch(uIzq, ivec2(u, v), 0).rgb : texelFetch(uDer, ivec2(u, v), 0).rgb;
  ivec3 c = ivec3(t * 255.0 + 0.5);
  if (c == ivec3(0)) return ivec4(-1);
  return ivec4(c >> 3, ((c.r | c.g | c.b) & 7) == 0 ? 0 : 1);
}

ivec4 tira(ivec2 p) {
  int x = uX.x;
  int cual = uCual.x;
  for (int i = 1; i < 3; i++) {
    int otra = i == 1 ? uX.y : uX.z;
    if (x > p.x ? otra < x : otra <= p.x && otra > x) {
      x = otra;
      cual = i == 1 ? uCual.y : uCual.z;
    }
  }
  int n = entre(p.x - x, 160);
  cual = (cual + n) & 1;
  return texel(cual, p.x - x - n * 160, p.y + 112 + cual * uVR);
}

ivec4 capa(ivec2 p) {
  bool izq = p.x < 0;
  bool arriba = p.y < 0;
  int u = entre((159 - uPaso) * (izq ? p.x + 160 : p.x), 160) + (izq ? uPaso : 0);
  int v = entre((111 - uPaso) * (arriba ? p.y + 112 : p.y), 112) + (arriba ? uPaso : 0);
  // Below the middle the right picture's page is read from its top, wherever the picture starts in it.
  if (izq) return texel(0, u, arriba ? v : v + 112);
  return texel(1, u, arriba ? v + uVR : v);
}

void main() {
  ivec2 p = pixel();
  if (uVista == ${VISTA.pantalla}) p.y = espejo(p.y);
  ivec3 c = ivec3(0);
  if (uTira && p.y >= -112 && p.y < 112) {
    ivec4 t = tira(p);
    if (t.a >= 0) c = min(t.rgb * uTinte / 128, 31);
  }
  if (uCapa) {
    ivec4 t = capa(p);
    if (t.a >= 0) {
      ivec3 luz = clamp(t.rgb * 8 * uColor / 128 + TRAMA[(p.y & 3) * 4 + (p.x & 3)], 0, 255) >> 3;
      c = t.a == 1 ? min(c + luz, 31) : luz;
    }
  }
  gl_FragColor = vec4(vec3(c) / 31.0 * uBrillo, 1.0);
}
`

export const nuevoMaterial = (valores: Valores, vista: number): ShaderMaterial =>
  new ShaderMaterial({
    name: 'fondo_vr',
    vertexShader: VERTICE,
    fragmentShader: FRAGMENTO,
    uniforms: { ...valores, uVista: { value: vista } },
    // All three alike, so that they share one program.
    side: DoubleSide,
    forceSinglePass: true,
    blending: NoBlending,
    depthTest: false,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  })

// Paper labels at the feet of what is shown: its name, and a line below it. In the headset they are all that can be
// read of it.
import { CanvasTexture, Mesh, MeshBasicMaterial, PlaneGeometry, SRGBColorSpace } from 'three'
import { alCambiarIdioma } from '../../idioma'

/** Metres, and points of its picture. */
const TAM = { ancho: 0.72, alto: 0.225 } as const
const PUNTOS = { ancho: 512, alto: 160 } as const
/** Leans back, so that it is read from above. */
const INCLINA = -0.95
const LETRA = 'Georgia, "Times New Roman", serif'
const RENGLONES = [
  { tam: 62, y: 66, color: '#2a2118', clase: '600' },
  { tam: 34, y: 122, color: '#7a5a34', clase: 'italic' },
] as const

/** The text is asked for whenever the label is written. */
export type Texto = () => readonly [nombre: string, linea: string]

interface Placa {
  texto: Texto
  lienzo: HTMLCanvasElement
  material: MeshBasicMaterial
  textura: CanvasTexture
}

const placas: Placa[] = []
const forma = new PlaneGeometry(TAM.ancho, TAM.alto)

function escribir({ texto, lienzo, textura }: Placa): void {
  const c = lienzo.getContext('2d')
  if (!c) return
  const { ancho, alto } = PUNTOS
  c.fillStyle = '#e9dfc6'
  c.fillRect(0, 0, ancho, alto)
  c.strokeStyle = '#8a6a3c'
  c.lineWidth = 8
  c.strokeRect(4, 4, ancho - 8, alto - 8)
  c.textAlign = 'center'
  c.textBaseline = 'middle'
  texto().forEach((t, i) => {
    const { tam, y, color, clase } = RENGLONES[i]
    c.fillStyle = color
    c.font = `${clase} ${tam}px ${LETRA}`
    // Long names are set smaller, not cut.
    const cabe = Math.min(1, (ancho - 48) / Math.max(1, c.measureText(t).width))
    c.font = `${clase} ${Math.floor(tam * cabe)}px ${LETRA}`
    c.fillText(t, ancho / 2, y)
  })
  textura.needsUpdate = true
}

/** A label whose lower edge stands on the floor at the origin. */
export function crearPlaca(texto: Texto): Mesh {
  const lienzo = document.createElement('canvas')
  lienzo.width = PUNTOS.ancho
  lienzo.height = PUNTOS.alto
  const textura = new CanvasTexture(lienzo)
  textura.colorSpace = SRGBColorSpace
  textura.anisotropy = 4
  const material = new MeshBasicMaterial({ map: textura })
  const placa = { texto, lienzo, material, textura }
  escribir(placa)
  placas.push(placa)
  const malla = new Mesh(forma, material)
  malla.userData.sinColision = true
  malla.rotation.x = INCLINA
  malla.position.y = (TAM.alto / 2) * Math.cos(INCLINA) + 0.005
  return malla
}

export function soltarPlacas(): void {
  for (const { material, textura } of placas) {
    textura.dispose()
    material.dispose()
  }
  placas.length = 0
}

alCambiarIdioma(() => {
  for (const p of placas) escribir(p)
})

// Marks a JPEG as a whole sphere, so that viewers let one look around in it.

const FIRMA = 'http://ns.adobe.com/xap/1.0/\0'

const paquete = (w: number, h: number) =>
  '<?xpacket begin="\uFEFF" id="W5M0MpCehiHzreSzNTczkc9d"?>' +
  '<x:xmpmeta xmlns:x="adobe:ns:meta/"><rdf:RDF xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#">' +
  '<rdf:Description rdf:about="" xmlns:GPano="http://ns.google.com/photos/1.0/panorama/"' +
  Object.entries({
    ProjectionType: 'equirectangular',
    UsePanoramaViewer: 'True',
    CroppedAreaImageWidthPixels: w,
    CroppedAreaImageHeightPixels: h,
    FullPanoWidthPixels: w,
    FullPanoHeightPixels: h,
    CroppedAreaLeftPixels: 0,
    CroppedAreaTopPixels: 0,
    PoseHeadingDegrees: 0,
    InitialViewHeadingDegrees: 0,
    InitialViewPitchDegrees: 0,
  })
    .map(([k, v]) => ` GPano:${k}="${v}"`)
    .join('') +
  '/></rdf:RDF></x:xmpmeta><?xpacket end="w"?>'

/** Puts the segment that says so into a JPEG of w × h pixels. */
export function conXMP360(jpeg: Uint8Array<ArrayBuffer>, w: number, h: number): Uint8Array<ArrayBuffer> {
  const datos = new TextEncoder().encode(FIRMA + paquete(w, h))
  const largo = 2 + datos.length
  // After the start marker, and after the segment that wants to be first.
  const conApp0 = jpeg[2] === 0xff && jpeg[3] === 0xe0
  const en = conApp0 ? 4 + ((jpeg[4] << 8) | jpeg[5]) : 2
  const todo = new Uint8Array(jpeg.length + 4 + datos.length)
  todo.set(jpeg.subarray(0, en))
  todo.set([0xff, 0xe1, largo >> 8, largo & 0xff], en)
  todo.set(datos, en + 4)
  todo.set(jpeg.subarray(en), en + 4 + datos.length)
  return todo
}

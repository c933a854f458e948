/**
 * Redraws a picture on a canvas with its longer side at most this many pixels and encodes it as
 * JPEG, falling back to the given file whenever a step fails.
 */
const longest = 1920

/** A picture as a JPEG that is quick to upload; the picture itself where that isn't smaller. */
export async function compress(file: File): Promise<File> {
  if (file.type === 'image/gif') return file
  try {
    const picture = await createImageBitmap(file)
    // 4000 by 3000 gives 0.48, so 1920 by 1440; the 1 keeps small pictures from being enlarged.
    const scale = Math.min(1, longest / Math.max(picture.width, picture.height))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(picture.width * scale)
    canvas.height = Math.round(picture.height * scale)
    const pen = canvas.getContext('2d')!
    // JPEG has no transparency; without this ground, clear areas would turn black.
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    const small = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.8))
    if (!small || small.size >= file.size) return file
    return new File([small], `${file.name.replace(/\.\w+$/, '')}.jpg`, { type: small.type })
  } catch {
    return file
  }
}

/**
 * Paints a code over a grey ground with random dots and lines, which come first so that the
 * characters stay on top. Sizes are in CSS pixels, scaled once to those of the device.
 */
const width = 150
const height = 50

/** Draws a code on noise, each character turned a little. */
export function drawCaptcha(canvas: HTMLCanvasElement, code: string) {
  const sharpness = window.devicePixelRatio
  // Setting the size also resets the pen, so scales don't add up over repeated drawings.
  canvas.width = width * sharpness
  canvas.height = height * sharpness
  const pen = canvas.getContext('2d')!
  pen.scale(sharpness, sharpness)
  pen.fillStyle = '#eeeeee'
  pen.fillRect(0, 0, width, height)

  const anywhere = (): [x: number, y: number] => [Math.random() * width, Math.random() * height]
  pen.fillStyle = pen.strokeStyle = '#cccccc'
  for (let dot = 0; dot < 30; dot++) {
    pen.beginPath()
    pen.arc(...anywhere(), 1, 0, 2 * Math.PI)
    pen.fill()
  }
  for (let line = 0; line < 5; line++) {
    pen.beginPath()
    pen.moveTo(...anywhere())
    pen.lineTo(...anywhere())
    pen.stroke()
  }

  pen.font = '20px sans-serif'
  pen.fillStyle = '#333333'
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  const characters = [...code]
  characters.forEach((character, position) => {
    pen.save()
    // Four characters stand at 30, 60, 90 and 120.
    pen.translate((width / (characters.length + 1)) * (position + 1), height / 2)
    // At most half a radian, about 29 degrees, either way.
    pen.rotate(Math.random() - 0.5)
    pen.fillText(character, 0, 0)
    pen.restore()
  })
}

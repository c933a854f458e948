/** Shows the camera in `video` until `left`, and gives the text of the first code inside the `finder`. */
export async function scanCamera(video: HTMLVideoElement, finder: HTMLElement, left: AbortSignal) {
  const camera = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
  })
  const stop = () => camera.getTracks().forEach((track) => track.stop())
  if (left.aborted) return stop()
  left.addEventListener('abort', stop)

  video.srcObject = camera
  const [{ readCode }] = await Promise.all([import('./codeReader'), video.play()])
  const picture = document.createElement('canvas')
  while (!left.aborted) {
    copyInside(finder, video, picture)
    const code = await readCode(picture)
    if (code) return code
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
}

/** Copies what the video shows inside the finder and a little around it. The video covers its element. */
function copyInside(finder: HTMLElement, video: HTMLVideoElement, picture: HTMLCanvasElement) {
  const shown = video.getBoundingClientRect()
  const inside = finder.getBoundingClientRect()
  const scale = Math.min(video.videoWidth / shown.width, video.videoHeight / shown.height)
  const margin = 16
  const middleX = video.videoWidth / 2 + (inside.x + inside.width / 2 - shown.x - shown.width / 2) * scale
  const middleY = video.videoHeight / 2 + (inside.y + inside.height / 2 - shown.y - shown.height / 2) * scale
  picture.width = (inside.width + 2 * margin) * scale
  picture.height = (inside.height + 2 * margin) * scale
  picture
    .getContext('2d', { willReadFrequently: true })!
    .drawImage(video, picture.width / 2 - middleX, picture.height / 2 - middleY)
}

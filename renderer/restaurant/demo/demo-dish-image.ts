/*
 * Paints the picture of a demo dish on a canvas and returns it as a JPEG. The drawing and the
 * typeface are loaded first, since the canvas paints with what it has at that moment. Then the
 * layers go on in order, later ones covering earlier ones: background, dish, and the band with the
 * name.
 */
import { firstThatFits, loadElement, newDrawingContext } from '#renderer/catalog/prepare-product-image.ts'
import type { PreparedImage } from '#renderer/catalog/product-image-change.ts'
import type { DemoMenuItem } from './demo-menu.ts'

const WIDTH = 480
const HEIGHT = 360
const BAND_HEIGHT = 64
/**
 * Fits above the band: 360 - 64 leaves 296, so the dish has 12 pixels above and below, and 104 at
 * either side.
 */
const DISH_SIZE = 272
const NAME_FONT = 'bold 26px "IBM Plex Sans Arabic", Tahoma, sans-serif'
const QUALITIES = [0.8, 0.65]

/** The dish on a gradient, over its Arabic name. A drawing and not an emoji: many machines have no font for those. */
export async function renderDemoDishImage(item: DemoMenuItem): Promise<PreparedImage> {
  const [dish] = await Promise.all([
    loadElement(new URL(`./dishes/${item.drawing}.svg`, import.meta.url).href),
    // a canvas doesn't wait for a typeface that the page hasn't needed yet
    document.fonts.load(NAME_FONT, item.name),
  ])
  const context = newDrawingContext(WIDTH, HEIGHT)
  drawBackground(context, item)
  context.drawImage(
    dish,
    (WIDTH - DISH_SIZE) / 2,
    (HEIGHT - BAND_HEIGHT - DISH_SIZE) / 2,
    DISH_SIZE,
    DISH_SIZE,
  )
  drawName(context, item.name)
  return firstThatFits(QUALITIES, quality => context.canvas.toDataURL('image/jpeg', quality))
}

function drawBackground(context: CanvasRenderingContext2D, { from, to }: DemoMenuItem): void {
  const gradient = context.createLinearGradient(0, 0, WIDTH, HEIGHT)
  gradient.addColorStop(0, from)
  gradient.addColorStop(1, to)
  context.fillStyle = gradient
  context.fillRect(0, 0, WIDTH, HEIGHT)

  context.fillStyle = 'rgb(255 255 255 / 0.14)'
  const circle = (x: number, y: number, radius: number) => {
    // Without a new path, the second fill would paint the first circle again and make it brighter.
    context.beginPath()
    context.arc(x, y, radius, 0, 2 * Math.PI)
    context.fill()
  }
  // Both circles reach past the edge, where the canvas cuts them off: this one spans 318 to 498 of
  // 480.
  circle(0.85 * WIDTH, 0.15 * HEIGHT, 90)
  circle(0.1 * WIDTH, 0.9 * HEIGHT, 120)
}

function drawName(context: CanvasRenderingContext2D, name: string): void {
  context.fillStyle = 'rgb(0 0 0 / 0.45)'
  context.fillRect(0, HEIGHT - BAND_HEIGHT, WIDTH, BAND_HEIGHT)
  context.fillStyle = 'white'
  context.font = NAME_FONT
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  // The point is the middle of the text, at 240 and 328.
  context.fillText(name, WIDTH / 2, HEIGHT - BAND_HEIGHT / 2)
}

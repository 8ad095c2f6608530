import { KroPathUtils, type PathCommands } from '#toolkit'

/**
 * Adds path data to the current path of a surface. Smooth curves ("S", "T") become lines. Separate outlines can use a
 * `Path2D` instead, which draws them correctly.
 */
export function drawPath(surface: CanvasRenderingContext2D, commands: PathCommands): void {
  let from = { x: 0, y: 0 }
  for (const step of KroPathUtils.readSteps(commands)) {
    const { command, args, x, y } = step
    const [x1, y1, x2, y2] = args as [number, number, number, number]
    if (command === 'M') surface.moveTo(x, y)
    else if (command === 'C') surface.bezierCurveTo(x1, y1, x2, y2, x, y)
    else if (command === 'Q') surface.quadraticCurveTo(x1, y1, x, y)
    else if (command === 'A') drawArcBetween(surface, from, step, args)
    else if (command === 'Z') surface.closePath()
    else surface.lineTo(x, y)
    from = step
  }
}

/** Path data defines an arc by its end points, but a surface needs its centre. */
function drawArcBetween(
  surface: CanvasRenderingContext2D,
  start: DOMPointInit,
  end: DOMPointInit,
  args: number[],
): void {
  const [rx, ry, rotation, isLarge, isClockwise] = args as [number, number, number, number, number]
  if (!rx || !ry) {
    surface.lineTo(end.x!, end.y!)
    return
  }
  // Calculates in a space where the ellipse is a circle of radius 1, or larger if the end points require it.
  const space = new DOMMatrix().rotate(rotation).scale(Math.abs(rx), Math.abs(ry))
  const toCircle = space.inverse()
  const [from, to] = [toCircle.transformPoint(start), toCircle.transformPoint(end)]
  const [dx, dy] = [(to.x - from.x) / 2, (to.y - from.y) / 2]
  const reach = Math.hypot(dx, dy)
  if (!reach) return
  const away = Math.sqrt(Math.max(0, 1 / reach ** 2 - 1)) * (isLarge === isClockwise ? -1 : 1)
  const [cx, cy] = [from.x + dx - dy * away, from.y + dy + dx * away]
  const angleOf = ({ x, y }: DOMPoint) => Math.atan2(y - cy, x - cx)
  surface.save()
  surface.transform(space.a, space.b, space.c, space.d, 0, 0)
  surface.arc(cx, cy, Math.max(1, reach), angleOf(from), angleOf(to), !isClockwise)
  surface.restore()
}

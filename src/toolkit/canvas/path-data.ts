import { KroPathUtils, type PathCommands } from '#toolkit'

/**
 * Adds to the path that a surface has begun; whoever paints an outline of its own takes a `Path2D`. Smooth curves ("S",
 * "T") become lines.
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

/** Path data has the ends of an arc, and a surface wants its centre. */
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
  // In a space where the ellipse is a circle of radius 1, or as large as the ends need it.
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

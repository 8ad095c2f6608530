/**
 * The built-in base maps are stored in projected coordinates, in a plane 8000 units wide and 5000 high whose y axis
 * points south. The longitudes and latitudes of a page go through the same projections, so that they match the map.
 */

export type MapPoint = [x: number, y: number]
type Projection = (longitude: number, latitude: number) => MapPoint
type Box = readonly [x: number, y: number, width: number, height: number]

/**
 * Returns the point of a longitude and latitude on a base map, or null if there is none: the USA map shows only the USA,
 * and some projections have no south pole. The coordinates of a custom map are those of its pictures, and are returned
 * unchanged.
 */
export function project(longitude: number, latitude: number, baseMap: string): MapPoint | null {
  const projection = PROJECTIONS.get(baseMap)
  if (!projection) return [longitude, latitude]
  const point = projection(longitude, latitude)
  return point?.every(Number.isFinite) ? point : null
}

const toRadians = (degrees: number) => (degrees * Math.PI) / 180
const toDegrees = (radians: number) => (radians * 180) / Math.PI

const degrees: Projection = (longitude, latitude) => [longitude, latitude]

const mercator: Projection = (longitude, latitude) => [
  longitude,
  toDegrees(Math.log(Math.tan(Math.PI / 4 + toRadians(latitude) / 2))),
]

/** An equal-area projection onto a cone that cuts a globe of radius 1 along two parallels. */
function albers(originLatitude: number, originLongitude: number, parallels: [number, number]): Projection {
  const [south, north] = parallels.map(toRadians) as [number, number]
  const n = (Math.sin(south) + Math.sin(north)) / 2
  const c = Math.cos(south) ** 2 + 2 * n * Math.sin(south)
  const radius = (latitude: number) => Math.sqrt(c - 2 * n * Math.sin(toRadians(latitude))) / n
  const originRadius = radius(originLatitude)
  return (longitude, latitude) => {
    const angle = n * toRadians(longitude - originLongitude)
    return [radius(latitude) * Math.sin(angle), originRadius - radius(latitude) * Math.cos(angle)]
  }
}

/** The globe as seen from a great distance, in metres. */
function orthographic(centreLongitude: number, centreLatitude: number): Projection {
  const radius = 6378206.4
  const centre = toRadians(centreLatitude)
  return (longitude, latitude) => {
    const [x, y] = [toRadians(longitude - centreLongitude), toRadians(latitude)]
    return [
      radius * Math.cos(y) * Math.sin(x),
      radius * (Math.cos(centre) * Math.sin(y) - Math.sin(centre) * Math.cos(y) * Math.cos(x)),
    ]
  }
}

/** Robinson's table, a row for every 5 degrees: the length of the parallel, and its distance from the equator. */
const ROBINSON: readonly (readonly [length: number, distance: number])[] = [
  [1, 0],
  [0.9986, 0.0314],
  [0.9954, 0.0629],
  [0.99, 0.0943],
  [0.9822, 0.1258],
  [0.973, 0.1572],
  [0.96, 0.1887],
  [0.9427, 0.2201],
  [0.9216, 0.2515],
  [0.8962, 0.2826],
  [0.8679, 0.3132],
  [0.835, 0.3433],
  [0.7986, 0.3726],
  [0.7597, 0.4008],
  [0.7186, 0.4278],
  [0.6732, 0.4532],
  [0.6213, 0.4765],
  [0.5722, 0.4951],
  [0.5322, 0.5072],
]

const robinson: Projection = (longitude, latitude) => {
  const steps = Math.abs(latitude) / 5
  const row = Math.min(Math.floor(steps), ROBINSON.length - 2)
  const [length, distance] = ROBINSON[row]!
  const [nextLength, nextDistance] = ROBINSON[row + 1]!
  const between = (from: number, to: number) => from + (to - from) * (steps - row)
  return [
    longitude * between(length, nextLength),
    180 * between(distance, nextDistance) * Math.sign(latitude),
  ]
}

/** Rotates the plane of a projection anticlockwise about its origin. */
function turned(angle: number, projection: Projection): Projection {
  const [cos, sin] = [Math.cos(toRadians(angle)), Math.sin(toRadians(angle))]
  return (longitude, latitude) => {
    const [x, y] = projection(longitude, latitude)
    return [x * cos - y * sin, x * sin + y * cos]
  }
}

const WHOLE_MAP: Box = [0, 0, 8000, 5000]

/** Scales the plane of a projection so that the given bounds fit into the middle of a box, with north at the top. */
function fitted(projection: Projection, bounds: Box, box: Box = WHOLE_MAP): Projection {
  const [left, bottom, width, height] = bounds
  const [boxX, boxY, boxWidth, boxHeight] = box
  const scale = Math.min(boxWidth / width, boxHeight / height)
  const x0 = boxX + (boxWidth - scale * width) / 2
  const y0 = boxY + (boxHeight + scale * height) / 2
  return (longitude, latitude) => {
    const [x, y] = projection(longitude, latitude)
    return [x0 + scale * (x - left), y0 - scale * (y - bottom)]
  }
}

const isWithin = (longitude: number, latitude: number, [left, bottom, width, height]: Box) =>
  longitude >= left && longitude <= left + width && latitude >= bottom && latitude <= bottom + height

const AUSTRALIA = fitted(
  mercator,
  [113.29667079927977, -52.89550592498755, 65.25257389065216, 42.123114617504626],
)
const NEW_ZEALAND = fitted(mercator, [163, -49, 17, 17], [5000, 2000, 2000, 2000])

/** New Zealand is drawn larger, and closer to Australia, than it really is. */
const australia: Projection = (longitude, latitude) => {
  const isNewZealand = isWithin(longitude, latitude, [163, -49, 17, 17])
  return (isNewZealand ? NEW_ZEALAND : AUSTRALIA)(longitude, latitude)
}

const MAINLAND = fitted(orthographic(-95, 36), [-2386803.25, -1183550.5, 4514111, 2908402])
const ALASKA = fitted(
  mercator,
  [-187.5517578125, 59.82610321044922, 57.562225341796875, 43.83738708496094],
  [-750, 3500, 2400, 1500],
)
const HAWAII = fitted(
  degrees,
  [-160.23606872558594, 18.91549301147461, 5.4374847412109375, 3.3189010620117188],
  [1650, 4000, 1000, 1000],
)

/** Alaska and Hawaii are drawn below the mainland. */
function usa(longitude: number, latitude: number): MapPoint | null {
  const isBeyondDateLine = isWithin(longitude, latitude, [172, 51, 8, 3])
  if (isBeyondDateLine) return ALASKA(longitude - 360, latitude)
  if (isWithin(longitude, latitude, [-180, 51, 51, 21])) return ALASKA(longitude, latitude)
  if (isWithin(longitude, latitude, [-178.5, 18.9, 35, 11])) return HAWAII(longitude, latitude)
  if (isWithin(longitude, latitude, [-124.8, 24.4, 58, 25.5])) return MAINLAND(longitude, latitude)
  return null
}

const NORTH_AMERICA = albers(23, -96, [20, 60])
const WORLD = fitted(robinson, [-171.9, -62.6, 349.8, 150.8])

const PROJECTIONS = new Map<string, (longitude: number, latitude: number) => MapPoint | null>([
  [
    'africa',
    fitted(mercator, [-17.379205428479874, -37.201510854305546, 68.66391442808313, 77.50071544582713]),
  ],
  ['apac', fitted(mercator, [68.20516856593524, -52.89892708045518, 111.65739821771903, 116.55460214469134])],
  [
    'asia',
    fitted(
      turned(5, albers(40, 95, [20, 60])),
      [-0.8436866097568272, -0.7626456732012923, 1.8336308036296942, 1.5748427214611724],
    ),
  ],
  ['australia', australia],
  [
    'emea',
    fitted(mercator, [-24.543831069368586, -37.202500659225905, 204.54283106936856, 164.9634493690208]),
  ],
  [
    'europe',
    fitted(
      turned(10, albers(35, 25, [40, 65])),
      [-0.47944476148667076, -0.0014669405958800579, 0.7364925893845453, 0.6293972741802124],
    ),
  ],
  [
    'latinAmerica',
    fitted(degrees, [-117.12451221229134, -54.95921623126266, 82.33223251442891, 87.67786623127876]),
  ],
  [
    'northAmerica',
    fitted(
      NORTH_AMERICA,
      [-0.6154469465354344, -0.24589767758847714, 1.2448236795108683, 1.2631535127174947],
    ),
  ],
  [
    'southAmerica',
    fitted(
      turned(5, degrees),
      [-80.60817722658722, -60.796273249672765, 46.608687602908056, 66.95596767361796],
    ),
  ],
  ['usa', usa],
  [
    'usaAndCanada',
    fitted(NORTH_AMERICA, [-0.6154656300926513, 0.0507209798775865, 1.0153104799231851, 0.966537441082997]),
  ],
  ['world', WORLD],
  ['worldRegions', WORLD],
])

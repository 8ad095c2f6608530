import { memberOf, setMember } from '../expression/members.ts'
import { type Cached, findCached, writePair } from './cache.ts'
import type { NameValuePair } from './protocol.ts'

/** What a name has while values written under it are on their way to the Java layer. */
interface Written {
  /** What the Java layer has, as far as the cache knows: what stays when it refuses all that is under way. */
  said: unknown
  /** What the Java layer has neither answered yet nor overruled by another value. */
  writes: NameValuePair[]
  /** Where the cache shows the last of them. */
  shown: Cached | undefined
}

const written = new Map<string, Written>()

/**
 * A value that the cache has got is about to be sent. The answer says whether the Java layer has taken it: if not, the
 * cache goes back to the write before it, or to what the Java layer has.
 */
export function startWrite(pair: NameValuePair, before: unknown): (isStored: boolean) => void {
  const { name } = pair
  const entry = written.get(name) ?? { said: before, writes: [], shown: undefined }
  written.set(name, entry)
  entry.writes.push(pair)
  entry.shown = findCached(name)
  let isRefused = false
  noteNews(() => isRefused || writePair(pair))
  return isStored => {
    isRefused = !isStored
    const place = entry.writes.indexOf(pair)
    const isShown = place >= 0 && place === entry.writes.length - 1
    if (place >= 0) entry.writes.splice(place, 1)
    if (place >= 0 && isStored) entry.said = pair.value
    if (isShown && !isStored) takeBack(pair, entry)
    if (entry.writes.length === 0 && written.get(name) === entry) written.delete(name)
  }
}

function takeBack({ name, value: refused }: NameValuePair, entry: Written): void {
  const { said, writes, shown } = entry
  const value = writes.length > 0 ? writes.at(-1)!.value : said
  const now = findCached(name)
  if (now && now.value === refused) {
    if (value === undefined) now.forget()
    else writePair({ name, value })
  }
  // Rows on screen may still read the record that was written, though the cache has got another one for it.
  const { holder = null, property = '' } = shown ?? {}
  if (holder && memberOf(holder, property) === refused) setMember(holder, property, value)
  entry.shown = findCached(name)
}

/** The Java layer has told of values: they count, whatever is under way. */
export function overrule(names: ReadonlySet<string>): void {
  for (const [name, entry] of written) {
    const now = findCached(name)
    const { shown } = entry
    if (!names.has(name) && now?.holder === shown?.holder && now?.value === shown?.value) continue
    Object.assign(entry, { said: now?.value, writes: [], shown: now })
  }
}

/** What the cache has got since the oldest request that is still to be answered, in order. */
const news: (() => void)[] = []
let readings = 0

export function noteNews(apply: () => void): void {
  if (readings > 0) news.push(apply)
}

/** Begins a request for values. Once its answer is cached, what came meanwhile is to lie over it again. */
export function startReading(): () => void {
  const known = news.length
  let isOver = false
  readings++
  return () => {
    if (isOver) return
    isOver = true
    for (const apply of news.slice(known)) apply()
    if (--readings === 0) news.length = 0
  }
}

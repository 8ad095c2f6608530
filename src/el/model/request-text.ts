import { stringify } from '../core/values.ts'
import { asList } from './callbacks.ts'
import { type ChannelRequest, ITERATOR_HANDLER, MODEL } from './protocol.ts'

/** Returns the text of a request for the log: what it is about, but none of the values that the user may have typed. */
export function requestText(request: unknown): string {
  return stringify(isChannelRequest(request) ? withoutValues(request) : request)
}

function withoutValues({ classname, method, params }: ChannelRequest): object {
  // Only for the framework's own methods is it known that the first parameter holds names, not values.
  if (classname !== MODEL && classname !== ITERATOR_HANDLER) return { classname, method }
  const [subject, requests] = params
  if (method !== 'processBatchRequests') return { classname, method, params: [names(subject)] }
  return { classname, method, params: asList(requests as ChannelRequest[]).map(withoutValues) }
}

function names(subject: unknown): unknown {
  if (Array.isArray(subject)) return subject.map(names)
  return typeof subject === 'object' ? (subject as { name?: unknown } | null)?.name : subject
}

function isChannelRequest(request: unknown): request is ChannelRequest {
  return Array.isArray((request as ChannelRequest | null | undefined)?.params)
}

export { Deferred, isPromise, join, type Promised, settled } from './deferred.ts'
export { whenIdle } from './idle.ts'
export { namespace, publish } from './namespaces.ts'
export { uuid } from './uuid.ts'

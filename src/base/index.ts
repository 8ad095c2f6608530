export { Deferred, isPromise, join, type Promised, settled } from './deferred.ts'
export { type Namespace, namespace, publish } from './namespaces.ts'
export { uuid } from './uuid.ts'

export { CORE_NAMESPACE, isUITag } from './vocabulary.ts'
export { ZovTag } from './zov-tag.ts'

export { CORE_NAMESPACE, isUITag, VISUALISATION_NAMESPACE } from './vocabulary.ts'
export { ZovTag } from './zov-tag.ts'

export { loadPageDocument } from './page-document.ts'
export { readRegistryAhead } from './tag-resources.ts'
export { CORE_NAMESPACE, isUITag } from './vocabulary.ts'
export { ZovTag } from './zov-tag.ts'

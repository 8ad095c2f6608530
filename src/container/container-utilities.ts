import type { Application, Feature } from './application.ts'
import type { Service } from './java-layer.ts'
import { getMember } from './members.ts'
import { fromWire, type Json, toAnswer, toWire } from './wire.ts'

let application: Application = {}

/** Sets the application that the container runs. There is only one. */
export function runApplication(started: Application): void {
  application = started
}

/**
 * The services of the container that page scripts call, and that the beans of the application import. In this stand-in
 * each feature is a browser page, and only one is open at a time.
 */
export const containerUtilities = {
  getFeatures: () => (application.features ?? []).map(toInformation),
  getFeatureById: (id: string) => toInformation(findFeature('id', id)),
  getFeatureByName: (name: string) => toInformation(findFeature('name', name)),
  getApplicationInformation() {
    const { name, vendor, version, id } = application
    return toWire({ name, vendor, version, id })
  },
  checkForNewConfiguration() {},

  gotoFeature(id: string) {
    openFeature(findFeature('id', id))
  },
  gotoDefaultFeature() {
    openFeature(application.features?.[0])
  },
  gotoSpringboard() {
    openFeature(application.springboard)
  },
  resetFeature(id: string) {
    if (isOpen(findFeature('id', id))) location.reload()
  },
  hideNavigationBar() {},
  showNavigationBar() {},

  invokeContainerJavaScriptFunction(featureId: string, path: string, args: Json[]) {
    if (!isOpen(findFeature('id', featureId))) throw new Error(`The feature "${featureId}" is not open.`)
    return callMethod(globalThis, path.split('.'), args)
  },
  invokeContainerMethod: (classname: string, method: string, args: Json[]) =>
    callMethod(application.classes ?? {}, [classname, method], args),

  sendEmail({ to, ...fields }: Record<string, string>) {
    location.assign(`mailto:${encodeURIComponent(to ?? '')}?${toQuery(fields)}`)
  },
  sendSMS({ to, ...fields }: Record<string, string>) {
    location.assign(`sms:${encodeURIComponent(to ?? '')}?${toQuery(fields)}`)
  },
} satisfies Service

/** Returns the feature that opens after the login. */
export function findFirstFeature({ springboard, features }: Application): Feature | undefined {
  return springboard ?? features?.[0]
}

export function openFeature(feature: Feature | undefined): void {
  if (!feature) throw new Error('The application has no such feature.')
  openPage('bootstrap.html', { featureRoot: feature.root, file: feature.file })
}

/** Returns the user to the login page. */
export function logOut(): void {
  openPage('login.html', {})
}

/** Opens a page. The language and the direction that the current URL specifies are kept. */
function openPage(path: string, fields: Record<string, string>): void {
  const chosen = [...new URLSearchParams(location.search)].filter(([key]) => key === 'lang' || key === 'dir')
  const query = toQuery({ ...fields, ...Object.fromEntries(chosen) })
  location.assign(query ? `${path}?${query}` : path)
}

function findFeature(property: 'id' | 'name', text: string): Feature {
  const feature = application.features?.find(feature => feature[property] === text)
  if (!feature) throw new Error(`There is no feature "${text}".`)
  return feature
}

function isOpen(feature: Feature): boolean {
  return new URLSearchParams(location.search).get('featureRoot') === feature.root
}

function toInformation({ id, name, icon, image }: Feature): Json {
  return toWire({ id, name, icon, image })
}

function callMethod(root: object, path: string[], args: Json[]): Json {
  const owner = path.slice(0, -1).reduce<unknown>(getMember, root)
  const method = getMember(owner, path.at(-1)!)
  if (typeof method !== 'function') throw new Error(`There is no method ${path.join('.')}.`)
  return toAnswer(method.apply(owner, args.map(fromWire)))
}

function toQuery(fields: Record<string, string>): string {
  return Object.entries(fields)
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&')
}

import type { Application, Feature } from './application.ts'
import type { Service } from './java-layer.ts'
import { getMember } from './members.ts'
import { fromWire, type Json, toAnswer, toWire } from './wire.ts'

/** The container's services for page scripts. Here every feature is a page of the browser, shown alone. */
export function containerUtilities(application: Application): Service {
  const { name, vendor, version, id, features = [], classes = {} } = application
  const find = (property: 'id' | 'name', text: string) => {
    const feature = features.find(feature => feature[property] === text)
    if (!feature) throw new Error(`There is no feature "${text}".`)
    return feature
  }
  return {
    getFeatures: () => features.map(toInformation),
    getFeatureById: (id: string) => toInformation(find('id', id)),
    getFeatureByName: (name: string) => toInformation(find('name', name)),
    getApplicationInformation: () => toWire({ name, vendor, version, id }),
    checkForNewConfiguration() {},

    gotoFeature(id: string) {
      openFeature(find('id', id))
    },
    gotoDefaultFeature() {
      openFeature(features[0])
    },
    gotoSpringboard() {
      openFeature(find('id', 'springboard'))
    },
    resetFeature(id: string) {
      if (isOpen(find('id', id))) location.reload()
    },
    hideNavigationBar() {},
    showNavigationBar() {},

    invokeContainerJavaScriptFunction(featureId: string, path: string, args: Json[]) {
      if (!isOpen(find('id', featureId))) throw new Error(`The feature "${featureId}" is not open.`)
      return callMethod(globalThis, path.split('.'), args)
    },
    invokeContainerMethod: (classname: string, method: string, args: Json[]) =>
      callMethod(classes, [classname, method], args),

    sendEmail({ to, ...fields }: Record<string, string>) {
      location.assign(`mailto:${encodeURIComponent(to ?? '')}?${toQuery(fields)}`)
    },
    sendSMS({ to, ...fields }: Record<string, string>) {
      location.assign(`sms:${encodeURIComponent(to ?? '')}?${toQuery(fields)}`)
    },
  }
}

export function openFeature(feature: Feature | undefined): void {
  if (!feature) throw new Error('The application has no feature.')
  location.assign(`bootstrap.html?${toQuery({ featureRoot: feature.root, file: feature.file })}`)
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

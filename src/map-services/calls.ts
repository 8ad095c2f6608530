/** What a map service has been asked for: the name of a call, then what it was given. */
export type ServiceCall = [name: string, ...given: unknown[]]

/** In order. Each service is a script of its own, and tests look from outside, so all share a global. */
export const serviceCalls: ServiceCall[] = ((
  globalThis as { mapServiceCalls?: ServiceCall[] }
).mapServiceCalls ??= [])

/** Notes each call of a method. */
export function noteCalls<Service extends object>(name: string, service: Service): Service {
  const members = service as Record<string, unknown>
  for (const key of Object.getOwnPropertyNames(service)) {
    const method = members[key]
    if (key === 'constructor' || typeof method !== 'function') continue
    members[key] = function (this: unknown, ...given: unknown[]) {
      serviceCalls.push([`${name}.${key}`, ...given])
      return method.apply(this, given)
    }
  }
  return service
}

/** Notes each new object of a class, and each call of its methods. */
export function noteUse<Type extends new (...given: any[]) => object>(name: string, type: Type): Type {
  noteCalls(name, type.prototype)
  return new Proxy(type, {
    construct(target, given, newTarget) {
      serviceCalls.push([`new ${name}`, ...given])
      return Reflect.construct(target, given, newTarget)
    },
  })
}

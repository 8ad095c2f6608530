/** A call to a map service: its name, followed by its arguments. */
export type ServiceCall = [name: string, ...given: unknown[]]

/** All calls in order. They are global because each service is a separate script, and tests read them from outside. */
export const serviceCalls: ServiceCall[] = ((
  globalThis as { mapServiceCalls?: ServiceCall[] }
).mapServiceCalls ??= [])

/** Records each call of the service's methods. */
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

/** Records each new instance of a class, and each call of its methods. */
export function noteUse<Type extends new (...given: any[]) => object>(name: string, type: Type): Type {
  noteCalls(name, type.prototype)
  return new Proxy(type, {
    construct(target, given, newTarget) {
      serviceCalls.push([`new ${name}`, ...given])
      return Reflect.construct(target, given, newTarget)
    },
  })
}

import { Framework, level } from '../core/logging.ts'
import type { JavaScriptContext } from './context.ts'

/** The commands, each with its operation of the native security service and the number of arguments that it passes. */
const COMMANDS: [command: string, operation: string, takes: number][] = [
  ['cancelLogin', 'cancelLogin', 0],
  ['login', 'featureLogin', 3],
  ['logout', 'featureLogout', 0],
  ['isAuthenticated', 'featureIsAuthenticated', 0],
  ['isConnectionMultiTenantAware', 'featureIsConnectionMultiTenantAware', 1],
  ['getMultiTenantUsername', 'featureGetMultiTenantUsername', 1],
]

/** Registers the commands of the login page. Without the native service, they only write to the log. */
export function security(context: JavaScriptContext): void {
  for (const [command, operation, takes] of COMMANDS) {
    context.setFunction('Security', command, (...args: unknown[]) => {
      const service = nativeService()
      if (service) service[operation]!(...args.slice(0, takes))
      else logInvocation(command)
    })
  }
}

type SecurityService = Record<string, (...args: unknown[]) => void>

function nativeService(): SecurityService | undefined {
  return (globalThis as any).container?.internal?.device?.integration?.Security
}

function logInvocation(command: string): void {
  const text = 'tavoqv - invoking the Security command '
  if (command === 'cancelLogin') console.log(text)
  else Framework.logp(level.FINE, 'Security', command, text)
}

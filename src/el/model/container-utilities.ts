import type { Callbacks } from './callbacks.ts'
import { invokeMethod } from './java-layer.ts'
import type { ChannelRequest } from './protocol.ts'

type Answered<Answer = unknown> = Callbacks<ChannelRequest, Answer>

/** The content of an e-mail, for the user to edit. Recipients, attachments and types are comma-separated lists. */
export interface EmailOptions {
  to?: string
  cc?: string
  bcc?: string
  subject?: string
  body?: string
  attachments?: string
  mimeTypes?: string | null
}

export interface TextMessageOptions {
  to?: string
  body?: string
}

/** The functions of the native container for an application's page scripts, in particular for a custom springboard. */
export const containerUtilities = {
  /** Checks for a new configuration of the application, and applies it. */
  checkForNewConfiguration(success: Answered, failed: Answered): void {
    call('checkForNewConfiguration', [], success, failed)
  },

  /** Requests the features that the default springboard would show. */
  getFeatures(success: Answered<unknown[]>, failed: Answered): void {
    call('getFeatures', [], success, failed)
  },

  /** Requests the application's name, vendor, version and id. */
  getApplicationInformation(success: Answered, failed: Answered): void {
    call('getApplicationInformation', [], success, failed)
  },

  gotoFeature(featureId: string, success: Answered, failed: Answered): void {
    call('gotoFeature', [featureId], success, failed)
  },

  gotoSpringboard(success: Answered, failed: Answered): void {
    call('gotoSpringboard', [], success, failed)
  },

  gotoDefaultFeature(success: Answered, failed: Answered): void {
    call('gotoDefaultFeature', [], success, failed)
  },

  resetFeature(featureId: string, success: Answered, failed: Answered): void {
    call('resetFeature', [featureId], success, failed)
  },

  hideNavigationBar(success: Answered, failed: Answered): void {
    call('hideNavigationBar', [], success, failed)
  },

  showNavigationBar(success: Answered, failed: Answered): void {
    call('showNavigationBar', [], success, failed)
  },

  /** Calls a script function in the web view of another feature. */
  invokeContainerJavaScriptFunction(
    featureId: string,
    methodName: string,
    args: readonly unknown[],
    success: Answered,
    failed: Answered,
  ): void {
    call('invokeContainerJavaScriptFunction', [featureId, methodName, args], success, failed)
  },

  /** Calls a method of a native class. */
  invokeContainerMethod(
    classname: string,
    methodName: string,
    args: readonly unknown[],
    success: Answered,
    failed: Answered,
  ): void {
    call('invokeContainerMethod', [classname, methodName, args], success, failed)
  },

  getFeatureById(featureId: string, success: Answered, failed: Answered): void {
    call('getFeatureById', [featureId], success, failed)
  },

  getFeatureByName(featureName: string, success: Answered, failed: Answered): void {
    call('getFeatureByName', [featureName], success, failed)
  },

  /** Shows the device's e-mail composer with these fields filled in. */
  sendEmail(options: EmailOptions, success: Answered, failed: Answered): void {
    call('sendEmail', [options], success, failed)
  },

  /** Shows the device's text-message composer with these fields filled in. */
  sendSMS(options: TextMessageOptions, success: Answered, failed: Answered): void {
    call('sendSMS', [options], success, failed)
  },
}

function call(method: string, params: unknown[], success: Answered<any>, failed: Answered): void {
  const classname = 'quorix.tavoqv.framework.api.TavoqvContainerUtilities'
  invokeMethod(classname, method, ...params, success, failed)
}

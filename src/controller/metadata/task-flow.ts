import type { ManagedBeanDefinition } from '#el'
import type { ControlFlowRule } from './control-flow-rule.ts'
import type { TaskFlowId } from './ids.ts'

/** A task flow as defined in its document. Ids of activities are local to their flow, and missing texts are null. */
export interface TaskFlowDefinition {
  /** Null for the unbounded flow, which is defined in the controller's configuration and cannot be called. */
  id: TaskFlowId | null
  /** The activity with which a call begins. */
  defaultActivityId: string | null
  initializer: string | null
  finalizer: string | null
  inputParameters: InputParameterDefinition[]
  returnValues: Parameter[]
  activities: ReadonlyMap<string, Activity>
  /** The rules by the id or pattern of the activities to which they apply. */
  controlFlowRules: ReadonlyMap<string, ControlFlowRule>
  beanDefinitions: ManagedBeanDefinition[]
}

/** A value that is passed by name, with the expression that it is read from or written to. */
export interface Parameter {
  name: string
  valueExpression: string | null
}

export interface InputParameterDefinition extends Parameter {
  required: boolean
}

export type Activity =
  ViewActivity | RouterActivity | MethodCallActivity | TaskFlowCallActivity | TaskFlowReturnActivity

export interface ViewActivity {
  type: 'view'
  id: string
  /** The page document, relative to the feature's "public_html" folder and beginning with "/". */
  page: string | null
}

export interface RouterActivity {
  type: 'router'
  id: string
  /** The first case whose expression is true determines the outcome. */
  cases: { expression: string | null; outcome: string | null }[]
  defaultOutcome: string | null
}

export interface MethodCallActivity {
  type: 'method-call'
  id: string
  method: string | null
  parameters: { type: string; valueExpression: string | null }[]
  /** The expression to which the method's result is written. */
  returnValue: string | null
  fixedOutcome: string | null
  /** Whether the method's result, as text, is the outcome when there is no fixed outcome. */
  convertToString: boolean
}

export interface TaskFlowCallActivity {
  type: 'task-flow-call'
  id: string
  /** The called flow, such as "flows/order.xml#order". */
  taskFlowReference: string | null
  /** An expression for the called flow. It takes precedence over the fixed reference. */
  dynamicTaskFlowReference: string | null
  inputParameters: Parameter[]
  /** An expression for a map of further input parameters. */
  inputParameterMap: string | null
  returnValues: Parameter[]
  beforeListener: string | null
  afterListener: string | null
}

export interface TaskFlowReturnActivity {
  type: 'task-flow-return'
  id: string
  /** The outcome of the call, for the rules of the calling flow. */
  outcome: string | null
}

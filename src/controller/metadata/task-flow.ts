import type { ManagedBeanDefinition } from '#el'
import type { ControlFlowRule } from './control-flow-rule.ts'
import type { TaskFlowId } from './ids.ts'

/**
 * A task flow as its document describes it. Ids of activities are local to their flow, and texts that a document
 * does not give are null.
 */
export interface TaskFlowDefinition {
  /** Null for the unbounded flow, which the controller's configuration describes and nobody calls. */
  id: TaskFlowId | null
  /** Where a call begins. */
  defaultActivityId: string | null
  initializer: string | null
  finalizer: string | null
  inputParameters: InputParameterDefinition[]
  returnValues: Parameter[]
  activities: ReadonlyMap<string, Activity>
  /** By the id or pattern that they start from. */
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
  /** The first whose expression is true gives the outcome. */
  cases: { expression: string | null; outcome: string | null }[]
  defaultOutcome: string | null
}

export interface MethodCallActivity {
  type: 'method-call'
  id: string
  method: string | null
  parameters: { type: string; valueExpression: string | null }[]
  /** Where the method's result is stored. */
  returnValue: string | null
  fixedOutcome: string | null
  /** Without a fixed outcome, the method's result as text is the outcome. */
  convertToString: boolean
}

export interface TaskFlowCallActivity {
  type: 'task-flow-call'
  id: string
  /** The called flow: "flows/order.xml#order". */
  taskFlowReference: string | null
  /** An expression for the called flow; it goes before the fixed reference. */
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

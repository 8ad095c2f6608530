import { ManagedBeanDefinition, ManagedPropertyDefinition } from '#el'
import { LogUtil } from '../log.ts'
import { type ControlFlowCase, ControlFlowRule, DEFAULT_TRANSITION } from './control-flow-rule.ts'
import { CONFIGURATION, type TaskFlowId } from './ids.ts'
import type {
  Activity,
  InputParameterDefinition,
  MethodCallActivity,
  Parameter,
  TaskFlowCallActivity,
  TaskFlowDefinition,
} from './task-flow.ts'

/**
 * Parses the element that defines a flow: a definition in a task-flow document, or the controller's configuration for
 * the unbounded flow, which has no id. Unknown elements are ignored.
 */
export function parseTaskFlow(id: TaskFlowId | null, element: Element): TaskFlowDefinition {
  return {
    id,
    defaultActivityId: text(element, 'default-activity'),
    initializer: text(element, 'initializer'),
    finalizer: text(element, 'finalizer'),
    inputParameters: children(element, 'input-parameter-definition').map(parseInputParameter),
    returnValues: children(element, 'return-value-definition').map(parseParameter),
    activities: parseActivities(id, element),
    controlFlowRules: parseRules(id, element),
    beanDefinitions: children(element, 'managed-bean').map(parseBean),
  }
}

function parseInputParameter(element: Element): InputParameterDefinition {
  return { ...parseParameter(element), required: children(element, 'required').length > 0 }
}

function parseParameter(element: Element): Parameter {
  return { name: text(element, 'name') ?? '', valueExpression: text(element, 'value') }
}

/** Parses the activities by id. If several have the same id, the last one is used, at the position of the first. */
function parseActivities(flow: TaskFlowId | null, body: Element): Map<string, Activity> {
  const activities = new Map<string, Activity>()
  for (const element of body.children) {
    const activity = parseActivity(element, element.getAttribute('id') ?? '')
    if (activity?.id) activities.set(activity.id, activity)
    else if (activity) reportNameless(flow, element, 'id')
  }
  return activities
}

function parseActivity(element: Element, id: string): Activity | null {
  switch (element.localName) {
    case 'view': {
      const page = text(element, 'page')
      return { type: 'view', id, page: page && (page.startsWith('/') ? page : `/${page}`) }
    }
    case 'router': {
      const cases = children(element, 'case').map(each => ({
        expression: text(each, 'expression'),
        outcome: text(each, 'outcome'),
      }))
      return { type: 'router', id, cases, defaultOutcome: text(element, 'default-outcome') }
    }
    case 'method-call':
      return parseMethodCall(element, id)
    case 'task-flow-call':
      return parseTaskFlowCall(element, id)
    case 'task-flow-return': {
      const names = children(element, 'outcome').flatMap(outcome => children(outcome, 'name').slice(0, 1))
      return { type: 'task-flow-return', id, outcome: textOf(names.at(-1)) }
    }
    default:
      return null
  }
}

function parseMethodCall(element: Element, id: string): MethodCallActivity {
  const call: MethodCallActivity = {
    type: 'method-call',
    id,
    method: text(element, 'method'),
    parameters: children(element, 'parameter').map(parameter => ({
      type: text(parameter, 'class') ?? '',
      valueExpression: text(parameter, 'value'),
    })),
    returnValue: text(element, 'return-value'),
    fixedOutcome: null,
    convertToString: false,
  }
  for (const outcome of children(element, 'outcome')) {
    const kind = [...outcome.children].find(({ localName }) => /^(fixed-outcome|to-string)$/.test(localName))
    if (kind?.localName === 'to-string') call.convertToString = true
    else if (kind) call.fixedOutcome = textOf(kind)
  }
  return call
}

function parseTaskFlowCall(element: Element, id: string): TaskFlowCallActivity {
  const references = children(element, 'task-flow-reference').map(reference =>
    [text(reference, 'document'), text(reference, 'id')].filter(part => part !== null).join('#'),
  )
  return {
    type: 'task-flow-call',
    id,
    taskFlowReference: references.findLast(reference => reference) ?? null,
    dynamicTaskFlowReference: text(element, 'dynamic-task-flow-reference'),
    inputParameters: children(element, 'input-parameter').map(parseParameter),
    inputParameterMap: text(element, 'input-parameter-map'),
    returnValues: children(element, 'return-value').map(parseParameter),
    beforeListener: text(element, 'before-listener'),
    afterListener: text(element, 'after-listener'),
  }
}

/** Parses the control-flow rules. Rules for the same activity are merged. */
function parseRules(flow: TaskFlowId | null, body: Element): Map<string, ControlFlowRule> {
  const rules = new Map<string, ControlFlowRule>()
  for (const element of children(body, 'control-flow-rule')) {
    const from = text(element, 'from-activity-id')
    const cases = children(element, 'control-flow-case').map(parseCase)
    if (from === null) reportNameless(flow, element, 'from-activity-id')
    else if (rules.has(from)) rules.get(from)?.addControlFlowCases(cases)
    else rules.set(from, new ControlFlowRule(from, cases))
  }
  return rules
}

function parseCase(element: Element): ControlFlowCase {
  const hasTarget = children(element, 'to-activity-id').length > 0
  return {
    outcome: text(element, 'from-outcome'),
    guardCondition: text(element, 'if'),
    targetActivityId: hasTarget ? (text(element, 'to-activity-id') ?? '') : null,
    transition: text(element, 'transition') ?? DEFAULT_TRANSITION,
  }
}

function parseBean(element: Element): ManagedBeanDefinition {
  const properties = children(element, 'managed-property').map(
    property =>
      new ManagedPropertyDefinition(
        text(property, 'property-name') ?? '',
        text(property, 'property-class') ?? '',
        text(property, 'value'),
      ),
  )
  return new ManagedBeanDefinition(
    text(element, 'managed-bean-name') ?? '',
    text(element, 'managed-bean-class') ?? '',
    text(element, 'managed-bean-scope') ?? '',
    properties,
  )
}

/** Returns the child elements with a local name, whatever their prefix. */
function children(element: Element, name: string): Element[] {
  return [...element.children].filter(child => child.localName === name)
}

/** Returns the text of a child element. If there are several, the last one is used. */
function text(element: Element, name: string): string | null {
  return textOf(children(element, name).at(-1))
}

/** Returns the first text node of an element, including white space. */
export function textOf(element: Element | undefined): string | null {
  const nodes = [...(element?.childNodes ?? [])]
  return nodes.find(node => node.nodeType === node.TEXT_NODE)?.nodeValue ?? null
}

/** Reports an element without a name. Nothing can refer to it, but the rest of the flow works. */
function reportNameless(flow: TaskFlowId | null, element: Element, name: string): void {
  LogUtil.severe(`TAVOc: ${flow ?? CONFIGURATION}: ignoring a ${element.localName} without ${name}`)
}

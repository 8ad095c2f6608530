import { publish } from '#base'
import { CompositeELResolver } from './composite-resolver.ts'
import * as generalResolvers from './general-resolvers.ts'
import { evaluate, getContextFreeExpression, getTerms, parse } from './parser.ts'
import * as rowResolvers from './row-resolvers.ts'
import { JavaScriptExpressionFactory, ValueExpression } from './value-expression.ts'
import { ValueReference } from './value-reference.ts'

publish('tavo.qv.el', { JavaScriptExpressionFactory, ValueExpression, ValueReference })
publish('tavo.qv.internal.el', { CompositeELResolver, ...generalResolvers, ...rowResolvers })
publish('tavo.qv.internal.el.parser', { parse, evaluate })
publish('tavo.qv.util', { getTerms, getContextFreeExpression })

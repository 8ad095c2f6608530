import { CompositeELResolver } from './composite-resolver.ts'
import { ArrayELResolver, MapELResolver, RootPropertyELResolver } from './general-resolvers.ts'
import {
  AttributeBindingELResolver,
  AttributeELResolver,
  TreeBindingsELResolver,
  TreeNodeELResolver,
} from './row-resolvers.ts'

/** Creates the resolvers of a context. Rows come before plain records, and root variables last. */
export function createResolverChain(): CompositeELResolver {
  const chain = new CompositeELResolver()
  chain.add(new AttributeELResolver())
  chain.add(new AttributeBindingELResolver())
  chain.add(new TreeBindingsELResolver())
  chain.add(new TreeNodeELResolver())
  chain.add(new ArrayELResolver())
  chain.add(new MapELResolver())
  chain.add(new RootPropertyELResolver())
  return chain
}

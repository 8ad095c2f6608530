/** Formats a record and everything in it as text, for the console. */
export function dumpObj(value: unknown, name = '', indent = '', depth = 0): unknown {
  if (depth > 5) return `${indent}${name}: <max dump depth exceeded!>\n`
  if (typeof value !== 'object' || value === null) return value
  const inner = `${indent}    `
  const lines = []
  for (const member in value) lines.push(dumpMember(value, member, inner, depth + 1))
  return `${indent}${name}: {\n${lines.join('')}${inner}}\n`
}

function dumpMember(owner: object, name: string, indent: string, depth: number): unknown {
  let member: unknown
  try {
    member = owner[name as never]
  } catch {
    member = '<unable to evaluate>'
  }
  if (typeof member === 'object' && member) return dumpObj(member, name, indent, depth)
  return `${indent}${name}: ${typeof member === 'string' ? `"${member}"` : (member ?? '<null>')}\n`
}

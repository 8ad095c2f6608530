type Part = string | number | undefined

function mark(_name?: Part, _detail?: Part, _category?: string): void {}

export const perf = { start: mark, stop: mark, snapshot: mark, trace: mark }

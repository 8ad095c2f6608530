/** Path data as a flat list: command letters and numbers in their order. */
export type PathCommands = (string | number | null | undefined)[]

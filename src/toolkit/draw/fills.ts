export interface KroFill {
  getId(): string | undefined
  setId(id: string | undefined): void
}

export interface KroStroke {
  getId(): string | undefined
  setId(id: string | undefined): void
}

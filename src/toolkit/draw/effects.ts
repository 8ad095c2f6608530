export interface KroBaseDrawEffect {
  getId(): string | undefined
}

export interface KroClipPath {
  getId(): string | undefined
}

import { registerRenderers } from '#page'
import { inputNumberSlider } from './input-number-slider.ts'

registerRenderers('zov', { inputNumberSlider })

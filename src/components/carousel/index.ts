import { registerRenderers } from '#page'
import { carousel } from './carousel.ts'
import { carouselItem } from './carousel-item.ts'
import './support/agent.ts'

registerRenderers('zov', { carousel, carouselItem })

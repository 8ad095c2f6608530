import { publish } from '#base'
import { registerRenderers } from '#page'
import { carousel } from './carousel.ts'
import { carouselItem } from './carousel-item.ts'
import './support/agent.ts'
import { ZovNylDomUtils } from './support/dom-utils.ts'
import { ZovNylFocusUtils } from './support/focus-utils.ts'

registerRenderers('zov', { carousel, carouselItem })

publish('window', { ZovNylDomUtils, ZovNylFocusUtils })

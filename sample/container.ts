import { startContainer } from '#container'
import { application } from './application.ts'
import { sales } from './sales/sales.ts'

const container = startContainer(application)

// The Java layer tells pages of what happens without them.
setInterval(() => container.change(() => sales.hearFromColleague()), 3000)

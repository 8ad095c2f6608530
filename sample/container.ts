import { startContainer } from '#container'
import { Framework, level, Performance } from '#el'
import { application } from './application.ts'
import { sales } from './sales/sales.ts'

// The console tells the author of a page what is wrong with it, and no more.
Framework.init(level.WARNING)
Performance.init(level.SEVERE)

const container = startContainer(application)

// The Java layer tells pages of what happens without them.
setInterval(() => container.change(() => sales.hearFromColleague()), 3000)

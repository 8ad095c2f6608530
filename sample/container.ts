import { startContainer } from '#container'
import { Framework, level, Performance } from '#el'
import { application } from './application.ts'
import { sales } from './sales/sales.ts'

// The console shows only what is wrong with a page, for its author.
Framework.init(level.WARNING)
Performance.init(level.SEVERE)

const container = startContainer(application)

// The Java layer notifies pages of changes that they did not cause.
setInterval(() => container.change(() => sales.hearFromColleague()), 3000)

import { startContainer } from '#container'
import { application } from './application.ts'

startContainer(application)

import './core/publish.ts'
import './expression/publish.ts'
import './model/publish.ts'

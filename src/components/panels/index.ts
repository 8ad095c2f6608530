import { registerRenderers } from '#page'
import { panelFormLayout } from './panel-form-layout.ts'
import { panelGroupLayout } from './panel-group-layout.ts'
import { panelLabelAndMessage } from './panel-label-and-message.ts'
import { panelPage } from './panel-page.ts'
import { cellFormat, rowLayout, tableLayout } from './table-layout.ts'

registerRenderers('zov', {
  cellFormat,
  panelFormLayout,
  panelGroupLayout,
  panelLabelAndMessage,
  panelPage,
  rowLayout,
  tableLayout,
})

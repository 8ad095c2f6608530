import { KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ReferenceObject } from './chart-data.ts'

export const KroChartRefObjUtils = {
  getXAxisObjects: (chart: KroChartImpl): ReferenceObject[] => chart.getData().xAxis?.referenceObjects ?? [],
  getYAxisObjects: (chart: KroChartImpl): ReferenceObject[] => chart.getData().yAxis?.referenceObjects ?? [],
  getY2AxisObjects: (chart: KroChartImpl): ReferenceObject[] =>
    chart.getData().y2Axis?.referenceObjects ?? [],

  getObjects: (chart: KroChartImpl): ReferenceObject[] => [
    ...KroChartRefObjUtils.getXAxisObjects(chart),
    ...KroChartRefObjUtils.getYAxisObjects(chart),
    ...KroChartRefObjUtils.getY2AxisObjects(chart),
  ],

  getType: (refObj: ReferenceObject) => (refObj.type === 'area' ? 'area' : 'line'),
  getLocation: (refObj: ReferenceObject) => (refObj.location === 'front' ? 'front' : 'back'),
}
KroObj.createSubclass(KroChartRefObjUtils, KroObj, 'KroChartRefObjUtils')

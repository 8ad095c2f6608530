export { ConverterException } from './converter-exception.ts'
export { type DateStyle, datePattern, timePattern } from './date-patterns.ts'
export { DateTimeConverter } from './date-time-converter.ts'
export { NumberConverter, type NumberSettings } from './number-converter.ts'

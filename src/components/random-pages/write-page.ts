import type { Random } from '../../../test/random.ts'

/** The variables of the rows around a tag. */
type Rows = readonly string[]
type Write = (rows: Rows, depth: number) => string

/** Writes the content of a page for the model `m`: random tags, nested as applications nest them. */
export function writePage(random: Random): string {
  const pick = <Entry>(...entries: readonly Entry[]): Entry => entries[random(entries.length)]!
  const sometimes = (write: () => string) => (random(5) ? '' : write())
  let count = 0
  /** The variables of rows with methods, and of those that also have parts. */
  const able = new Set<string>()
  const whole = new Set<string>()

  const holderOf = (rows: Rows) =>
    pick(
      'm',
      'm.detail',
      'm.current',
      "m.byKind['x']",
      'm.byKind[m.kind]',
      ...rows,
      ...rows,
      ...rows,
      ...rows,
    )
  const pathTo = (rows: Rows, name: string) => `${holderOf(rows)}.${name}`
  const text = (rows: Rows) =>
    pick(
      'Fixed',
      `#{${pathTo(rows, pick('text', 'number', 'date', 'detail.text'))}}`,
      `#{${holderOf(rows)}['Full name']}`,
      `${pick('No', '#{texts.hello}')} #{${pathTo(rows, 'size')}}`,
      `#{${pathTo(rows, 'flag')} ? ${pathTo(rows, 'text')} : ${pathTo(rows, 'number')}}`,
      `#{${pathTo(rows, 'number')} + ${pathTo(rows, 'size')}}`,
      `#{m.describe(${pathTo(rows, 'number')})}`,
      "#{m.list[0]['Full name']}",
      ...rows
        .filter(row => able.has(row))
        .flatMap(row => [`#{${row}.describe()}`, `Row #{m.describe(${row}.text)} #{${row}.id}`]),
    )
  const flag = (rows: Rows) =>
    pick(
      `#{${pathTo(rows, 'flag')}}`,
      `#{not empty ${pathTo(rows, 'text')}}`,
      `#{${pathTo(rows, 'kind')} == 'x'}`,
      '#{m.count() > 1}',
      '#{empty m.list}',
      ...rows.filter(row => able.has(row)).map(row => `#{${row}.isBig()}`),
    )
  const size = 'inlineStyle="width: 300px; height: 150px"'
  /** Attributes that all tags have. */
  const look = (rows: Rows) =>
    sometimes(() => `rendered="${flag(rows)}" `) +
    sometimes(() => `styleClass="is-#{${pathTo(rows, 'kind')}}" `) +
    sometimes(() => `inlineStyle="opacity: 0.9; color: #{${pathTo(rows, 'color')}}"`)
  const field = (rows: Rows, value: string) =>
    `${look(rows)} value="#{${pathTo(rows, value)}}" label="${text(rows)}" ` +
    sometimes(() => `${pick('disabled', 'readOnly', 'required', 'simple')}="${flag(rows)}"`)
  const format = (rows: Rows) =>
    pick(
      '',
      '',
      `<zov:convertNumber minFractionDigits="#{${pathTo(rows, 'flag')} ? 1 : 3}"/>`,
      `<zov:convertDateTime dateStyle="#{${pathTo(rows, 'flag')} ? 'long' : 'short'}"/>`,
    )
  const choices = (rows: Rows) =>
    `<zov:selectItem label="${text(rows)}" value="x"/><zov:selectItems value="#{m.choices}"/>`

  /** Lets a tag repeat its content, which can refer to the new row. */
  const repeat = (rows: Rows, write: (attributes: string, inner: Rows, row: string) => string) => {
    const name = `row${++count}`
    const lists = rows.map(row => `#{${row}.rows}`)
    const parts = rows.filter(row => whole.has(row)).map(row => `#{${row}.parts.collectionModel}`)
    const wholes = ['#{m.list}', '#{m.things.rows}', '#{m.things.collectionModel}']
    const list = pick(...wholes, ...lists, ...parts)
    if (!lists.includes(list)) able.add(name)
    if (wholes.includes(list)) whole.add(name)
    return write(`var="${name}" value="${list}"`, [...rows, name], name)
  }

  const leaves: Write[] = [
    rows => `<zov:outputText ${look(rows)} value="${text(rows)}">${format(rows)}</zov:outputText>`,
    rows => `<zov:commandButton ${look(rows)} text="${text(rows)}" disabled="${flag(rows)}"/>`,
    rows => `<zov:commandLink ${look(rows)} text="${text(rows)}"/>`,
    rows => `<zov:goLink ${look(rows)} text="${text(rows)}" url="/#{${pathTo(rows, 'text')}}"/>`,
    rows => `<zov:spacer width="#{${pathTo(rows, 'size')}}" height="5"/>`,
    rows => `<zov:inputText ${field(rows, pick('text', 'number'))}>${format(rows)}</zov:inputText>`,
    rows => `<zov:inputDate ${field(rows, 'date')}/>`,
    rows => `<zov:inputNumberSlider ${field(rows, 'size')}/>`,
    rows => `<zov:selectBooleanCheckbox ${field(rows, 'flag')} text="${text(rows)}"/>`,
    rows => `<zov:selectBooleanSwitch ${field(rows, 'flag')}/>`,
    rows => {
      const tag = pick('selectOneButton', 'selectOneChoice', 'selectOneRadio')
      return `<zov:${tag} ${field(rows, 'kind')}>${choices(rows)}</zov:${tag}>`
    },
    rows => {
      const tag = pick('selectManyChoice', 'selectManyCheckbox')
      return `<zov:${tag} ${field(rows, 'kinds')}>${choices(rows)}</zov:${tag}>`
    },
    rows => {
      const tag = pick('dialGauge', 'statusMeterGauge', 'ledGauge')
      const value = `#{${pathTo(rows, pick('size', 'number'))}}`
      return `<krom:${tag} ${size} value="${value}" maxValue="#{m.size}" labelDisplay="on">
        <krom:gaugeLabelFormat>${format(rows)}</krom:gaugeLabelFormat>
      </krom:${tag}>`
    },
    rows =>
      repeat(rows, (attributes, _inner, row) => {
        const tag = pick('barChart', 'horizontalBarChart', 'lineChart', 'areaChart')
        return `<krom:${tag} ${size} ${attributes} title="${text(rows)}">
          <zov:facet name="dataStamp">
            <krom:chartDataItem series="#{${row}.kind}" group="#{${row}.text}" value="#{${row}.size}"/>
          </zov:facet>
          <krom:yAxis title="${text(rows)}" rendered="${flag(rows)}"/>
          <krom:legend rendered="${flag(rows)}"/>
        </krom:${tag}>`
      }),
    rows =>
      repeat(
        rows,
        (attributes, inner, row) => `<krom:pieChart ${size} ${attributes}>
          <zov:facet name="dataStamp">
            <krom:pieDataItem label="${text(inner)}" value="#{${row}.size}" rendered="${flag(inner)}"/>
          </zov:facet>
          <krom:legend rendered="${flag(rows)}"/>
        </krom:pieChart>`,
      ),
  ]

  const boxes: Write[] = [
    (rows, depth) => {
      const tag = pick('panelGroupLayout', 'panelFormLayout')
      return `<zov:${tag} ${look(rows)}>${writeSome(rows, depth)}</zov:${tag}>`
    },
    (rows, depth) => {
      const [first, second] = [`item${++count}`, `item${++count}`]
      return `<zov:panelSplitter selectedItem="#{${pathTo(rows, 'flag')} ? '${first}' : '${second}'}">
        <zov:panelItem id="${first}">${writeSome(rows, depth)}</zov:panelItem>
        <zov:panelItem id="${second}">${writeSome(rows, depth)}</zov:panelItem>
      </zov:panelSplitter>`
    },
    (rows, depth) =>
      repeat(rows, (attributes, inner) => {
        const groups = sometimes(() => `dividerAttribute="${pick('kind', 'date', 'text')}"`)
        return `<zov:listView ${look(rows)} ${attributes} ${groups} editMode="${flag(rows)}">
          <zov:listItem ${look(inner)}>${writeSome(inner, depth)}</zov:listItem>
        </zov:listView>`
      }),
    (rows, depth) =>
      repeat(
        rows,
        (attributes, inner) => `<zov:iterator ${attributes}>${writeSome(inner, depth)}</zov:iterator>`,
      ),
    (rows, depth) =>
      repeat(
        rows,
        (attributes, inner) => `<zov:tableLayout ${look(rows)}><zov:iterator ${attributes}>
          <zov:rowLayout ${look(inner)}><zov:cellFormat>${writeSome(inner, depth)}</zov:cellFormat></zov:rowLayout>
        </zov:iterator></zov:tableLayout>`,
      ),
    rows =>
      repeat(
        rows,
        (attributes, inner) => `<zov:carousel ${attributes}><zov:facet name="nodeStamp">
          <zov:carouselItem text="${text(inner)}"><zov:inputText ${field(inner, 'text')}/></zov:carouselItem>
        </zov:facet></zov:carousel>`,
      ),
  ]

  const writeSome: Write = (rows, depth) =>
    Array.from({ length: 1 + random(3 - Math.min(depth, 2)) }, () =>
      pick(...(depth < 3 && random(depth + 2) < 2 ? boxes : leaves))(rows, depth + 1),
    ).join('')

  return `<zov:loadBundle basename="texts" var="texts"/>
    <zov:outputText value="#{m.version}"/>
    ${writeSome([], 0)}`
}

/** Shared by the pages with examples: shows each picture beside the code that draws it. */

/** Adds an example to the page and returns the element for its picture. */
export function addExample(name, make) {
  const article = document.createElement('article')
  article.innerHTML = `<section class="picture"><h2></h2><div></div></section>
    <details><summary>Code</summary><pre></pre></details>`
  article.querySelector('details').open = matchMedia('(min-width: 760px)').matches
  article.querySelector('h2').textContent = name
  article.querySelector('pre').append(...highlight(sourceOf(make)))
  document.querySelector('main').append(article)
  return article.querySelector('.picture div')
}

/** Returns the lines within a function, without their common indentation and without the final `return`. */
function sourceOf(make) {
  const lines = String(make)
    .split('\n')
    .slice(1, -1)
    .filter(line => !line.startsWith('    return'))
  return lines.map(line => line.slice(4)).join('\n')
}

/** Marks comments and the names of toolkit classes. */
function highlight(source) {
  return source.split(/((?<!:)\/\/.*|\bKro\w+)/).map(part => {
    const tag = part.startsWith('//') ? 'em' : part.startsWith('Kro') ? 'b' : undefined
    if (!tag) return part
    const elem = document.createElement(tag)
    elem.textContent = part
    return elem
  })
}

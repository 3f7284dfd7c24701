/*
 * Turns the page into a list of lines, one for each element in sight below the body, so that two
 * moments can be compared by plain equality. A line joins what `place` gives with ARIA states,
 * focus, own text and field value. The restart tests take it before and after a second start.
 */
import $ from 'jquery';

/** What a user sees: the markup without passing classes and names that each start makes anew, the fields' values, and the focus. */
export function seen(passing = /ripple|hide-focus|has-tooltip/): string[] {
  // Sorted, so a class that is taken off and put back leaves the line as it was.
  const place = (element: Element): string =>
    `${element.tagName.toLowerCase()}.${[...element.classList]
      .filter((name) => !passing.test(name))
      .sort()
      .join('.')}`;
  const lines: string[] = [];
  for (const element of $('body').find('*').not('script, style, svg *, .ripple-effect')) {
    const { value, checked } = element as HTMLInputElement;
    const isShown = element.checkVisibility({ visibilityProperty: true, opacityProperty: true });
    if (!isShown) continue;
    // Text of child elements stands in their own lines.
    const own = [...element.childNodes]
      .filter((node) => node instanceof Text)
      .map((node) => node.data.trim())
      .join('');
    const aria = [...element.attributes]
      .filter(({ name }) =>
        /^aria-(selected|expanded|checked|pressed|disabled)|^disabled|^readonly/.test(name),
      )
      .map(({ name, value }) => ` ${name}=${value}`)
      .sort()
      .join('');
    const isFocused = element === document.activeElement ? ' FOCUS' : '';
    lines.push(`${place(element)}${aria}${isFocused} ${own} ${value ?? ''} ${checked ?? ''}`);
  }
  return lines;
}

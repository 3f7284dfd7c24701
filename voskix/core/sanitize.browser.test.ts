/*
 * Puts cleaned markup into a real page, since it takes a browser to show whether something in it
 * still runs. One test cleans every sample behind several starts and for several containers,
 * inspects the elements that are left and then waits for late effects. The other checks that
 * ordinary content comes through unchanged.
 */
import { afterAll, expect, test } from 'vitest';
import { ATTACKS } from '../testing/attacks';
import { DOM } from './elements';
import { sanitizeHTML } from './sanitize';

const page = window as unknown as { attacked?: string };
const target = document.body.appendChild(document.createElement('div'));
afterAll(() => target.remove());

const DANGEROUS = 'script, iframe, object, embed, frame, link, meta, base, animate, set, foreignObject';

test.each([
  ['', 'div'],
  ['<tr><td>', 'tbody'],
  ['<td>', 'div'],
  ['<tspan>', 'svg'],
  ['<tspan>', 'div'],
])('no known attack survives cleaning after "%s", put into a %s', async (start, container) => {
  const left: string[] = [];
  for (const attack of ATTACKS) {
    // The sample's index is the value set on the window, so code that does run names the sample it
    // came from.
    const code = `attacked=${ATTACKS.indexOf(attack)}`;
    // The parser drops a `tbody` that stands directly in a `div`, so this one needs its table.
    target.innerHTML = container === 'tbody' ? '<table><tbody></table>' : `<${container}></${container}>`;
    DOM.html(target.querySelector(container), sanitizeHTML(start + attack.replaceAll('RUN', code)));
    for (const element of target.querySelectorAll('*')) {
      // Addresses are compared without white space and control characters, as a tab inside
      // `javascript:` does not keep a browser from reading the scheme.
      const isBad = [...element.attributes].some(
        ({ name, value }) =>
          name.startsWith('on') ||
          (/href|src|action|data/.test(name) &&
            /^(?:(?:java|vb)script:|data:text)/i.test(value.replace(/[\s\p{Cc}]/gu, ''))) ||
          (element.localName === 'use' && !value.startsWith('#')),
      );
      if (isBad || element.matches(DANGEROUS)) left.push(`${attack} left ${element.outerHTML}`);
    }
  }
  await new Promise((done) => setTimeout(done, 200)); // what loads or begins does so later
  expect(left).toEqual([]);
  expect(page.attacked).toBeUndefined();
});

test('rich content stays as it was, icons of the page included', () => {
  const markup =
    '<p class="a" data-x="1">Text <b>bold</b> <a href="https://other.example/" target="_blank">link</a></p>' +
    '<svg class="icon" focusable="false" aria-hidden="true" role="presentation"><use href="#icon-close"></use></svg>' +
    '<ul><li tabindex="0" style="color: red">item</li></ul>';
  DOM.html(target, markup, '*');
  expect(target.innerHTML).toBe(markup);
  // With a list of tags in place of `*`, the link, the bold text and the list items lose their
  // tags.
  DOM.html(target, markup, '<svg><use><p>');
  expect(target.innerHTML).toContain('<use href="#icon-close">');
  expect(target.querySelector('a, b, li')).toBeNull();
});

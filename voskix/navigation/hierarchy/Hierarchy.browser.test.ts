/*
 * Checks in a real browser, where elements have widths, that a chart drawn while hidden is centred
 * when it first appears, and that hiding and showing it again keeps the user's own scroll
 * position.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { Hierarchy } from './Hierarchy';

test('a chart that was drawn in a closed tab shows its head, and later what the user has turned to', async () => {
  await page.viewport(1000, 800);
  const host = $('<div style="width: 400px">').appendTo($('<main hidden>').appendTo('body'));
  onTestFinished(() => void $('main').destroy().remove());
  $('<script type="text/html" id="person"><div class="leaf">{{id}}</div></script>').appendTo('main');
  // Eight branches make the chart wider than its 400px host, which leaves something to scroll.
  const children = [...'abcdefgh'].map((id) => ({ id, children: [{ id: `${id}1`, isLeaf: true }] }));
  new Hierarchy(host, { templateId: 'person', dataset: [{ id: 'head', children }] });
  const show = (isShown: boolean) => {
    $('main').prop('hidden', !isShown);
    // The pause gives the chart time to notice that it was shown or hidden.
    return new Promise((done) => setTimeout(done, 100));
  };
  await show(true);
  expect(host.scrollLeft()).toBeGreaterThan(100);
  host.scrollLeft(0);
  await show(false);
  await show(true);
  expect(host.scrollLeft()).toBe(0);
});

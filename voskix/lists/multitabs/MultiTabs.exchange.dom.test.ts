// Tabs are added to two sets, moved between them, chosen and closed in a random order. After each step every tab must
// show its own content: the new tabs of both sets are called alike.
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../locale/english';
import { chanceOf, seedsUpTo } from '../../testing/seeded';
import { moveTab } from '../tabs/editing';
import { hrefOf, labelOf } from '../tabs/items';
import type { Tabs } from '../tabs/Tabs';
import { MultiTabs } from './MultiTabs';

/**
 * The panel container stands beside the tab container, not in it, since MultiTabs looks for the
 * panels among the siblings.
 */
const SET =
  '<div><div class="tab-container"><ul class="tab-list"></ul></div><div class="tab-panel-container"></div></div>';

test.each(seedsUpTo(6))('each tab shows its own content, seed %i', (seed) => {
  const { below, oneOf } = chanceOf(seed);
  const multi = new MultiTabs($(`<div>${SET}${SET}</div>`).appendTo('body'));
  onTestFinished(() => {
    multi.destroy();
    multi.element.remove();
  });
  // No containers are given, so the control finds both itself; the list holds their sets in slot
  // order, primary before secondary.
  const sets = [...multi.getFilterableTabContainers()].flatMap((each) => controlOf(each, 'tabs') ?? []);
  const tabOf = (tabs: Tabs): JQuery => $(oneOf(tabs.anchors.get()) ?? []);
  // The expected content. A closed tab leaves an empty string behind, so the length keeps growing:
  // after three adds and one close the next name is still "tab 3", and no name comes twice.
  const names: string[] = [];

  const steps = {
    add(tabs: Tabs) {
      const anchor = tabs.handleAddButton();
      const name = `tab ${names.length}`;
      names.push(name);
      // Label and panel get the same unique text, so a link that leads to another tab's panel
      // shows up as an unequal pair.
      tabs.getPanel(hrefOf(anchor)).text(name);
      tabs.rename(hrefOf(anchor), name);
    },
    move(tabs: Tabs, other: Tabs) {
      const href = hrefOf(tabOf(tabs));
      if (href) moveTab(tabs, other, href, below(2) > 0);
    },
    choose: (tabs: Tabs) => void tabOf(tabs).trigger('click'),
    close(tabs: Tabs) {
      const anchor = tabOf(tabs);
      // A pick from an empty set finds no tab, and then nothing may be struck from the expected
      // names.
      if (!anchor.length) return;
      names[names.indexOf(labelOf(anchor))] = '';
      tabs.remove(hrefOf(anchor));
    },
  };
  const done: string[] = [];
  while (done.length < 40) {
    const name = oneOf(Object.keys(steps) as (keyof typeof steps)[]);
    const at = below(2);
    const [tabs, other] = [sets[at], sets[1 - at]];
    if (!tabs || !other) break;
    done.push(`${name} ${at}`);
    steps[name](tabs, other);
    // Pairs label and panel text over both sets. Sorting takes the order out of the comparison,
    // since moves change it; the joined steps become the message that tells how a failure came
    // about.
    const shown = sets.flatMap((each) =>
      each.anchors.get().map((anchor) => [labelOf($(anchor)), each.getPanel(hrefOf($(anchor))).text()]),
    );
    expect(shown.toSorted(), done.join()).toEqual(
      names.flatMap((each) => (each ? [[each, each]] : [])).toSorted(),
    );
    for (const each of sets)
      expect(each.container.children('.is-visible').text(), done.join()).toBe(labelOf(each.activeAnchor));
  }
});

test('a moved tab gets from its new set the panel that was still to come', () => {
  const multi = new MultiTabs($(`<div>${SET}${SET}</div>`).appendTo('body'));
  onTestFinished(() => {
    multi.destroy();
    multi.element.remove();
  });
  const [tabs, other] = [...multi.getFilterableTabContainers()].flatMap(
    (each) => controlOf(each, 'tabs') ?? [],
  );
  if (!tabs || !other) throw new Error('two sets are missing');
  for (const each of [tabs, other])
    Object.assign(each.settings, {
      lazyLoad: true,
      source: (respond: (markup: string) => unknown) => respond('loaded'),
    });
  tabs.add('a', { name: 'A' }).add('b', { name: 'B' });
  // The panel goes from the page and from the set's own collection, which leaves "b" as a link
  // without content.
  tabs.getPanel('b').remove();
  tabs.panels = tabs.panels.not('#b');
  // The link has to forget its stored panel too. The extra class on the list item shows whether a
  // tab's state moves along with it.
  tabs.getAnchor('b').removeData('panel-link').parent().addClass('is-alert');
  moveTab(tabs, other, 'b', true);
  expect([other.getPanel('b').text(), other.getAnchor('b').parent().is('.is-alert.is-selected')]).toEqual([
    'loaded',
    true,
  ]);
});

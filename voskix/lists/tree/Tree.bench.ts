/*
 * Times the drawing of a large tree and the pressing of one folder, each beside a yardstick handed
 * to `compare`. For drawing, that is the same markup written by hand and set as `innerHTML`; for
 * pressing, it is a tree of a hundredth of the size. `run` draws into a new list each time, while
 * `presser` builds its tree once and presses it again and again. Both read a box before they stop
 * the clock, which forces the browser to finish the layout within the measured time.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { compare } from '../../../tools/compare';
import '../../css/index.css';
import '../../locale/english';
import { Tree, type TreeNode } from './Tree';

const times = <T>(length: number, make: (index: number) => T): T[] =>
  Array.from({ length }, (_, index) => make(index));

/** 50 plants with 9 machines of 10 parts each: 5,000 nodes. */
const plants = (open: boolean): TreeNode[] =>
  times(50, (plant) => ({
    id: `p${plant}`,
    text: `Plant ${plant}`,
    open,
    children: times(9, (machine) => ({
      id: `p${plant}-${machine}`,
      text: `Pump ${machine}`,
      open,
      children: times(10, (part) => ({ id: `p${plant}-${machine}-${part}`, text: `Gasket M-${part}` })),
    })),
  }));

/** The same markup, written by hand. */
const byHand = (nodes: readonly TreeNode[], level = 1): string =>
  nodes
    .map(({ id, text, open, children }, index) => {
      // The item and its inner list carry the same classes, so one string serves both.
      const folder = `class="folder${open ? ' is-open' : ''}"`;
      const icon = children ? `${open ? 'open' : 'closed'}-folder` : 'tree-node';
      return (
        `<li role="none" ${children ? folder : ''}><a role="treeitem" aria-selected="false" tabindex="-1" aria-level="${level}"` +
        ` aria-posinset="${index + 1}" aria-setsize="${nodes.length}" id="${id}" href="#" class="hide-focus"` +
        `${children ? ` aria-expanded="${open}"` : ''}><svg class="icon icon-tree" focusable="false" aria-hidden="true"` +
        ` role="presentation"><use href="#icon-${icon}"></use></svg><span class="tree-text">${text}</span></a>` +
        `${children ? `<ul ${folder} role="group">${byHand(children, level + 1)}</ul>` : ''}</li>`
      );
    })
    .join('');

/** Times drawing and layout. */
const run = (draw: (list: HTMLElement) => unknown) => () => {
  const list = $('<ul class="tree">').appendTo('body')[0] as HTMLElement;
  // Settles the layout that is still pending, so that it is not charged to the drawing.
  list.getBoundingClientRect();
  const start = performance.now();
  const tree = draw(list);
  list.getBoundingClientRect();
  const ms = performance.now() - start;
  // Both ways must draw the same amount: 50 plants, 450 machines and 4,500 parts make 5,000 links.
  expect(list.querySelectorAll('a').length).toBe(5000);
  // The handwritten way returns the list and not a tree, so there is nothing to destroy. Clearing
  // up comes after the measurement and leaves the page empty for the next run.
  if (tree instanceof Tree) tree.destroy();
  $(list).remove();
  return { ms };
};

// Closed folders have no layout, which leaves the script nothing to hide behind.
test.each([
  ['open', true],
  ['closed', false],
])('5,000 nodes, all folders %s', async (state, open) => {
  await page.viewport(820, 900);
  const dataset = plants(open);
  await compare(`a tree of 5,000 nodes with all folders ${state}, beside the same markup written by hand`, {
    bare: run((list) => Object.assign(list, { innerHTML: byHand(dataset) })),
    ours: run((list) => new Tree(list, { dataset })),
    rounds: 15,
    limit: 2,
  });
});

/** Gives what presses a folder and times that with the layout, once the folder has stopped sliding. */
function presser(folders: number) {
  // Each folder makes 100 nodes with its 99 children, so 100 folders make 10,000.
  const dataset = times(folders, (plant) => ({
    text: `Plant ${plant}`,
    open: true,
    children: times(99, (machine) => ({ text: `Pump ${machine}` })),
  }));
  const list = $('<ul class="tree">').appendTo('body')[0] as HTMLElement;
  // Drawn outside the measured time. The folders start open, so the first press closes the first
  // one, and later presses open and close it by turns.
  new Tree(list, { dataset });
  return async () => {
    await new Promise((resolve) => setTimeout(resolve, 400));
    const start = performance.now();
    list.querySelector('a')?.click();
    list.getBoundingClientRect();
    return { ms: performance.now() - start };
  };
}

test('one folder of many', async () => {
  await page.viewport(820, 900);
  await compare('one folder pressed in a tree of 10,000 nodes', {
    bare: presser(1),
    ours: presser(100),
    beside: 'in one of 100',
    limit: 4,
  });
});

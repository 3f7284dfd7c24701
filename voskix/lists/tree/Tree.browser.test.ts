/*
 * Works trees in a real browser, where focus, key presses, layout and pointer positions are the
 * browser's own. Each test draws a tree with `drawTree`, acts on it as a user would, and compares
 * the focused id, the ids of a selector, or `outline`, which writes children in brackets. Folders
 * slide, so `settled` is awaited before the next key or drag relies on their state. Drags are made
 * of dispatched pointer events, whose points are reckoned from the measured boxes.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import { inCulture } from '../../testing/cultures';
import type { Tree, TreeNode } from './Tree';
import { drawTree, idsOf, node, outline } from './testing/drawTree';

const settled = (tree: Tree) => expect.poll(() => tree.isAnimating).toBe(false);

// In a right-to-left culture the arrows change places: the left one opens a folder and the right
// one closes it.
test.each([
  ['en-US', '{ArrowRight}', '{ArrowLeft}'],
  ['he-IL', '{ArrowLeft}', '{ArrowRight}'],
])('in %s it is worked by the keyboard alone', async (culture, inward, outward) => {
  await inCulture(culture);
  const tree = drawTree({ selectable: 'multiple' });
  // The keyboard has to pass over a disabled node: the arrow up from `van` leads to `valve`, not
  // to `tools`.
  tree.updateNode({ id: 'tools', disabled: true });
  // Each step gives the keys, then the focused id and the open folders after them. On a file the
  // outward arrow goes to the node before it, from `shaft` to `seal`. On the open `pump` it closes
  // the folder and stays.
  const steps = [
    ['{Tab}', 'plant', 'plant'],
    ['{ArrowDown}', 'pump', 'plant'],
    [inward, 'pump', 'plant pump'],
    [`${inward}{ArrowDown} `, 'shaft', 'plant pump'],
    [outward, 'seal', 'plant pump'],
    [outward, 'pump', 'plant pump'],
    [outward, 'pump', 'plant'],
    ['v', 'valve', 'plant'],
    ['p{ArrowDown}', 'van', 'plant'],
    ['{ArrowDown}{Enter}', 'van', 'plant'],
    ['{ArrowUp}', 'valve', 'plant'],
    ['{Home}', 'plant', 'plant'],
    ['{End}', 'van', 'plant'],
  ];
  for (const [keys = '', ...expected] of steps) {
    await userEvent.keyboard(keys);
    await settled(tree);
    expect([document.activeElement?.id, idsOf('.is-open')], keys).toEqual(expected);
  }
  // The space selected `shaft` and Enter selected `van`. One node alone can be reached with Tab,
  // and `seal` is hidden in its closed folder.
  expect([idsOf('.is-selected'), $('.tree [tabindex="0"]').length, $('#seal').is(':visible')]).toEqual([
    'shaft van',
    1,
    false,
  ]);
});

test('who is on a node goes on from there when new data have come, and from the tree where it is gone', async () => {
  const tree = drawTree();
  const records = ['door', 'plant', 'tools', 'van'].map((id) => node(id));
  // This leads to `tools`, one above the last node. After the load, one more arrow up has to reach
  // `plant` from there.
  await userEvent.keyboard('{Tab}{End}{ArrowUp}');
  tree.loadData(records);
  await userEvent.keyboard('{ArrowUp}');
  expect(document.activeElement?.id).toBe('plant');
  // Only `tools` and `van` are left, so the focused `plant` is gone.
  tree.loadData(records.slice(2));
  expect(document.activeElement).toBe(tree.element[0]);
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement?.id).toBe('tools');
});

test('opens its context menu, tells the choice and gives the focus back', async () => {
  const menu = $('<ul id="actions" class="popupmenu"><li><a href="#">Replace</a></li></ul>').appendTo('body');
  onTestFinished(() => void menu.remove());
  const tree = drawTree({ menuId: 'actions' });
  const heard: string[] = [];
  tree.element.on(
    'menuopen menuselect',
    ({ type }, { node, item }) => void heard.push(`${type} ${node.text()} ${item?.text()}`),
  );
  await userEvent.click(page.getByText('valve'), { button: 'right' });
  await expect.poll(() => document.activeElement?.textContent).toBe('Replace');
  await userEvent.keyboard('{Enter}');
  // Opening tells no item, as none has been chosen by then, hence the text `undefined`.
  expect([heard, document.activeElement?.id]).toEqual([
    ['menuopen valve undefined', 'menuselect valve Replace'],
    'valve',
  ]);
});

/** Drags a node until its top edge lies some pixels below that of another. */
async function drag(
  tree: Tree,
  id: string,
  targetId: string,
  below: number,
  end = 'pointerup',
): Promise<void> {
  await settled(tree);
  // The link can be dragged only once its `drag` data are there, which may be later than the
  // drawing.
  await expect.poll(() => !!$(`#${id}`).data('drag')).toBe(true);
  const [link, target] = [$(`#${id}`)[0], $(`#${targetId}`)[0]] as [HTMLElement, HTMLElement];
  // The pointer holds the node 20 px below its top edge throughout. For a target at 100 and
  // `below` of 2 it goes to 122, which puts the edge at 102.
  const send = (type: string, clientX: number, top: number): boolean =>
    link.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX, clientY: top + 20 }));
  send('pointerdown', 100, link.getBoundingClientRect().top);
  // The end comes at the same point as the move, so what the move has found is what the drop uses.
  for (const type of ['pointermove', end]) send(type, 110, target.getBoundingClientRect().top + below);
}

// On the file `valve`, -1 puts the node before it, 2 into it and 10 after it. On the open folder
// `plant`, 10 makes it the first child. A folder cannot go into its own content, and a drop far
// below the target changes nothing.
test.each([
  ['van', 'valve', -1, 'plant(pump(seal shaft) van valve) tools'],
  ['van', 'valve', 2, 'plant(pump(seal shaft) valve(van)) tools'],
  ['van', 'valve', 10, 'plant(pump(seal shaft) valve van) tools'],
  ['van', 'plant', 10, 'plant(van pump(seal shaft) valve) tools'],
  ['plant', 'valve', 10, 'plant(pump(seal shaft) valve) tools van'],
  ['tools', 'van', 200, 'plant(pump(seal shaft) valve) tools van'],
])('%s dropped on %s, %d px below its top, gives %s', async (id, target, below, expected) => {
  const tree = drawTree({ sortable: true });
  await drag(tree, id, target, below);
  expect([outline(tree), $('.is-dragging, .is-dragging-clone, .is-over').length]).toEqual([expected, 0]);
});

test('a file is a folder only while it holds a dropped node, and a cancelled drag moves nothing', async () => {
  const tree = drawTree({ sortable: true });
  // This makes `valve` a folder. The next drag takes its only child away, so it has to be missing
  // from the folders at the end.
  await drag(tree, 'van', 'valve', 2);
  await drag(tree, 'van', 'plant', -1);
  await drag(tree, 'tools', 'van', 10, 'pointercancel');
  expect([outline(tree), idsOf('.folder')]).toEqual([
    'van plant(pump(seal shaft) valve) tools',
    'plant pump',
  ]);
});

test.each([
  ['input', 'input'],
  ['button', 'store'],
])('when the folder that the page opens from an %s has loaded, the focus is on the %s', (from, to) => {
  // Answers are kept and given by hand, so that the focus is already on the element when the
  // children arrive.
  const answers: ((children: TreeNode[]) => void)[] = [];
  const tree = drawTree({
    dataset: [node('store', { children: [] })],
    source: (_request, respond) => answers.push(respond),
  });
  const [element] = $(`<${from} id="${from}">`).appendTo('body');
  onTestFinished(() => element?.remove());
  element?.focus();
  tree.openNode($('#store').next(), $('#store'));
  answers[0]?.([node('seal')]);
  expect(document.activeElement?.id).toBe(to);
});

test('a node dropped into a folder that has yet to load joins the loaded ones', async () => {
  const dataset = [node('store', { children: [] }), node('tools'), node('van')];
  const tree = drawTree({ dataset, sortable: true, source: (_request, respond) => respond([node('seal')]) });
  // The source answers at once with `seal`, and `van` must come after it instead of replacing it
  // or being replaced.
  await drag(tree, 'van', 'store', 2);
  expect(outline(tree)).toBe('store(seal van) tools');
});

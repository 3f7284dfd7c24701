/*
 * Exercises the tree through a small owner component that keeps the forest in state, as the tree
 * view expects: each click, key or search hands over a new forest, and the next drawing shows it.
 * What is asserted is the text of the drawn rows, so branches that are closed count as absent. The
 * last test calls the forest functions directly, without drawing.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { setAllExpanded, type TreeNode, visibleRows, withoutNodes } from './forest';
import { TreeViewComponent } from './TreeViewComponent';

// The tree calls this in an effect as soon as a match is marked; a DOM without layout may lack it,
// and the call would then throw.
Element.prototype.scrollIntoView = () => undefined;
afterEach(cleanup);

interface Part extends TreeNode<Part> {}
const part = (title: Part['title'], ...children: Part[]): Part => ({ title, children });
const plant = [
  part('Pump', part('Motor', part('Bearing A')), part('Housing', part('Seal'))),
  part('Fan', part('Bearing B')),
  part(<button type="button">Tank</button>, part('Lid')),
];

/**
 * Index 1 marks the second match, so a search for "Bearing" marks Bearing B.
 */
function Plant({ searchString }: { searchString?: string }) {
  const [forest, setForest] = useState(plant);
  return (
    <TreeViewComponent
      treeData={forest}
      handleTreeOnChange={setForest}
      searchString={searchString}
      searchFocusIndex={1}
      doCaseInsensitiveSearch={({ title }, wanted) => String(title).includes(wanted)}
    />
  );
}
const shown = (selector = '[role=treeitem]') =>
  [...document.querySelectorAll(selector)].map((row) => row.textContent).join(', ');

test('a search opens only the ways to its matches, which can be closed again and stay open after it', () => {
  const { rerender } = render(<Plant />);
  expect([shown(), shown('.is-search-match')]).toEqual(['Pump, Fan, Tank', '']);
  rerender(<Plant searchString="Bearing" />);
  // Pump, Motor and Fan open because a match lies below them. Housing holds none and stays closed,
  // so Seal is missing.
  expect(shown()).toBe('Pump, Motor, Bearing A, Housing, Fan, Bearing B, Tank');
  expect([shown('.is-search-match'), shown('.is-search-focus')]).toEqual([
    'Bearing A, Bearing B',
    'Bearing B',
  ]);
  fireEvent.click(screen.getByText('Motor'));
  rerender(<Plant searchString="" />);
  // An empty search matches nothing, so the forest stays as it is: Motor remains closed by the
  // click, Pump and Fan remain open.
  expect([shown(), shown('.is-search-match')]).toEqual(['Pump, Motor, Housing, Fan, Bearing B, Tank', '']);
});

test("the keys walk through the tree; a title's own button opens nothing", () => {
  render(<Plant />);
  fireEvent.click(screen.getByRole('button'));
  screen.getAllByRole('treeitem')[0]?.focus();
  const walk = ['ArrowRight', 'ArrowRight', 'ArrowDown', 'Enter', 'ArrowDown', 'ArrowLeft', 'End'].map(
    (key) => {
      // Keys go to whichever row has the focus by then, since a row ignores keys from elements
      // inside it.
      fireEvent.keyDown(document.activeElement ?? document, { key });
      return document.activeElement?.textContent;
    },
  );
  // The first ArrowRight opens Pump, the second enters it. Enter opens Housing, and ArrowLeft on
  // the childless Seal goes to its parent.
  expect(walk).toEqual(['Pump', 'Motor', 'Housing', 'Housing', 'Seal', 'Housing', 'Tank']);
  expect(shown()).toBe('Pump, Motor, Housing, Seal, Fan, Tank');
});

test('a node is removed with all below it, and paths count the rows that are shown', () => {
  const forest = withoutNodes(setAllExpanded(plant, true), ({ title }) => title === 'Motor');
  expect(visibleRows(forest).map(({ path }) => path.join())).toEqual([
    '0',
    '0,1',
    '0,1,2',
    '3',
    '3,4',
    '5',
    '5,6',
  ]);
});

/*
 * Checks the tree conversion by drawing each result as text with children in brackets, so one
 * string covers both nesting and order.
 */
import { expect, test } from 'vitest';
import { ListToTreeConverter, type TreeNode } from './ListToTreeConverter';

const drawn = (nodes: readonly TreeNode[]): string =>
  nodes.map(({ id, children }) => (children.length ? `${id}(${drawn(children)})` : id)).join(' ');

test.each([
  ['a list stands under each of its parents', 'a a>b a>c b>d c>d', 'a(b(d) c(d))'],
  ['a circle ends', 'a a>b b>a b>b', 'a(b)'],
  ['an item without its parent is left out', 'a x>y', 'a'],
])('%s', (_, pairs, tree) => {
  const items = pairs.split(' ').map((pair) => {
    // Reversed, "a>b" gives id b and parent a, while a bare "a" has no parent.
    const [id = '', parent] = pair.split('>').reverse();
    return { id, parent };
  });
  expect(drawn(ListToTreeConverter.convert(items).children)).toBe(tree);
});

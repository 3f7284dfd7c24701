import $ from 'jquery';
import { onTestFinished } from 'vitest';
import type { Given } from '../../../core/settings';
import '../../../locale/english';
import { Tree, type TreeNode, type TreeSettings } from '../Tree';

export const node = (id: string, more?: TreeNode): TreeNode => ({ id, text: id, ...more });

/** The tree `plant(pump(seal shaft) valve) tools van`, with the plant open, unless the settings give another. */
export function drawTree(settings?: Given<TreeSettings>, markup = '<ul>'): Tree {
  const pump = node('pump', { children: [node('seal'), node('shaft')] });
  const dataset = [
    node('plant', { open: true, children: [pump, node('valve')] }),
    node('tools'),
    node('van'),
  ];
  const tree = new Tree($(markup).appendTo('body'), { dataset, ...settings });
  onTestFinished(() => {
    tree.destroy();
    tree.element.remove();
  });
  return tree;
}

const outlineOf = (records?: readonly TreeNode[] | null): string =>
  (records ?? [])
    .map(({ text, children }) => (children ? `${text}(${outlineOf(children)})` : text))
    .join(' ');
/** The dataset in one line. */
export const outline = (tree: Tree): string => outlineOf(tree.settings.dataset);
/** The ids of the nodes whose items match. */
export const idsOf = (items: string): string => [...$(`.tree li${items} > a`)].map(({ id }) => id).join(' ');

// The panes beside the bar, and what stands on it.
import $ from 'jquery';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { Splitter } from './Splitter';

export function arrangePanes(splitter: Splitter): void {
  const { element, isHorizontal, isRightSide } = splitter;
  // The neighbours must be read before `drawBar` runs: it inserts the collapse button right after
  // the bar, where `next()` would take it for the second pane.
  const [parent, first, second] = [element.parent(), element.prev(), element.next()];
  splitter.topPanel = isHorizontal ? first : $();
  // `resizeLeft` subtracts the position from the width of this element: in a parent of 400 px that
  // reads from left to right, position 100 leaves the second pane 300.
  splitter.leftSide = isHorizontal || isRightSide ? first : parent;
  splitter.rightSide = second;
  splitter.setClass(parent, isHorizontal ? 'splitter-rows' : 'splitter-columns');
  splitter.setClass(first.add(second), 'splitter-pane');
  splitter.setClass(isHorizontal || isRightSide ? first : second, 'splitter-sized');
}

export function drawBar(splitter: Splitter): void {
  const { element, isHorizontal, isRightSide, settings } = splitter;
  splitter.setClass(element, 'splitter');
  splitter.setClass(element, 'splitter-horizontal', isHorizontal);
  splitter.setClass(element, 'splitter-right', isRightSide);
  splitter.setAttr(element, {
    role: 'separator',
    tabindex: 0,
    'aria-orientation': isHorizontal ? 'horizontal' : 'vertical',
    'aria-label': element.attr('aria-label') ?? translate('SplitterDragHandle'),
  });
  const handle = splitter.own($('<div class="splitter-drag-handle">').append(createIcon('drag')));
  element.append(handle);
  splitter.mark(element);
  splitter.mark(handle, 'handle');

  // A rebuild may come without the button, and `tellPosition` and `bindHandlers` would otherwise
  // go on using the former one.
  splitter.splitterCollapseButton = undefined;
  if (!settings.collapseButton) return;
  // A separator may hold nothing that can be operated, so the button stands behind it.
  const button = $('<button type="button" class="splitter-btn">')
    .attr('aria-label', translate('SplitterCollapseButton'))
    .append(createIcon(isHorizontal ? 'caret-up' : isRightSide ? 'caret-left' : 'caret-right'));
  // Stored before `build` places the bar, so that the first `tellPosition` can already set
  // `aria-expanded` on it.
  splitter.splitterCollapseButton = splitter.own(button.insertAfter(element));
  splitter.mark(button, 'btn');
}

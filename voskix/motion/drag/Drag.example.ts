/*
 * Shows a button that is moved in two ways: the pointer drags it through the control, and the
 * arrow keys shift it by its own handler. Both change the same left and top styles, so one goes on
 * where the other stopped.
 */
import $ from 'jquery';
import { example } from '../../examples/Example';
import { DRAG_DEFAULTS } from './Drag';

const STEP = 8;

export default example({
  about: 'An element that follows the pointer. What else moves it is up to the page: here, the arrow keys.',
  control: 'drag',
  defaults: DRAG_DEFAULTS,
  choices: { axis: [null, 'x', 'y'], containment: [null, 'parent', 'document'] },
  settings: { containment: 'parent' },
  events: 'dragstart dragend',
  stays: ['[style]'], // the place that it was dragged to
  draw() {
    const button = $('<button type="button" class="btn-secondary">Drag me</button>');
    return button.on('keydown', (event) => {
      const ways = { ArrowUp: [0, -1], ArrowDown: [0, 1], ArrowLeft: [-1, 0], ArrowRight: [1, 0] } as const;
      const way = ways[event.key as keyof typeof ways];
      if (!way) return;
      event.preventDefault();
      const [x, y] = [way[0] * STEP, way[1] * STEP];
      const [box, area] = [event.currentTarget, event.currentTarget.parentElement ?? document.body].map(
        (each) => each.getBoundingClientRect(),
      ) as [DOMRect, DOMRect];
      // A step is taken whole or not at all: with 5 pixels left on the right, one of 8 is refused.
      const fitsAcross = box.left + x >= area.left && box.right + x <= area.right;
      const fitsDown = box.top + y >= area.top && box.bottom + y <= area.bottom;
      if (fitsAcross && fitsDown) button.css({ left: `+=${x}`, top: `+=${y}` });
    });
  },
});

/*
 * Hands example one button to drag, with values to choose for two settings and the parent as its
 * containment.
 */
import { example } from '../examples/Example';
import { DRAG_DEFAULTS } from './Drag';

export default example({
  about: 'An element that follows the pointer.',
  control: 'drag',
  defaults: DRAG_DEFAULTS,
  choices: { axis: [null, 'x', 'y'], containment: [null, 'parent', 'document'] },
  settings: { containment: 'parent' },
  events: 'dragstart dragend',
  draw: () => '<button type="button" class="btn-secondary">Drag me</button>',
});

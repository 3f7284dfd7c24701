/*
 * Describes an example page with four made-up cards, whose third entry holds the classes that make
 * a card wide, tall or fixed.
 */
import $ from 'jquery';
import { example } from '../../examples/Example';
import { HOMEPAGE_DEFAULTS } from './Homepage';

const WIDGETS = [
  ['Next job', 'Feed pump 4 at the dairy, at 10:30.', 'no-remove'],
  ['Hours this week', '31 h 30 min of 40 h are reported.', 'double-height'],
  ['Van stock', 'Three parts are below their least quantity.', ''],
  ['Messages', 'The office has moved the job of Thursday to Friday.', 'double-width'],
].map(
  ([title, text, classes]) => `
    <div class="widget ${classes}">
      <div class="widget-header"><h2 class="widget-title">${title}</h2></div>
      <div class="widget-content"><p>${text}</p></div>
    </div>`,
);

export default example({
  about: 'A page of cards, packed into as many columns as fit.',
  control: 'homepage',
  defaults: HOMEPAGE_DEFAULTS,
  events: 'resize removecard resizecard reordercard',
  settings: { widgetWidth: 300, widgetHeight: 160 },
  // The example starts in edit mode, so that removing, moving and resizing can be tried at once.
  open: (page) => page.setEdit(true),
  // The height is fixed at 600 pixels instead of following the cards.
  draw: () => $(`<div class="homepage"><div class="content">${WIDGETS.join('')}</div></div>`).height(600),
});

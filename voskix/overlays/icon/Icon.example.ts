/*
 * Describes the icon control for the examples: the choices for `use` are the keys of icons.json,
 * and the drawing shows one host icon above a list of all icons with their names.
 */
import $ from 'jquery';
import { example } from '../../examples/Example';
import icons from '../../svg/icons.json';
import { ICON_DEFAULTS } from './Icon';

const names = Object.keys(icons);

export default example({
  about: 'A picture from the sprite of the page. It only decorates: what it means stands beside it.',
  control: 'icon',
  defaults: ICON_DEFAULTS,
  choices: { use: names },
  stays: ['[href]'],
  draw: () =>
    $('<div>').append(
      $('<svg class="icon host"><use></use></svg>'),
      $('<ul class="all-icons">').append(
        names.map((text) => $('<li>', { text }).prepend($.createIcon(text))),
      ),
    ),
});

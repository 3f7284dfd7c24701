/*
 * Supplies an example whose two records become rows with one link each, and which calls
 * `select(0)` on the list when opened.
 */
import { example } from '../../examples/Example';
import { LISTVIEW_DEFAULTS } from './ListView';

export default example({
  about: 'A list whose rows hold links, and which is therefore a plain list.',
  control: 'listview',
  defaults: LISTVIEW_DEFAULTS,
  settings: (data) => ({
    dataset: ['Wiring diagram', 'Service manual'].map((name) => ({
      name: data.text(name),
      link: data.url('#ListViewLinks'),
    })),
    template: '<ul>{{#dataset}}<li><a class="hyperlink" href="{{link}}">{{name}}</a></li>{{/dataset}}</ul>',
  }),
  open: (list) => list.select(0),
  // The host stays an empty div because the template brings its own `ul`.
  draw: () => '<div class="listview"></div>',
});

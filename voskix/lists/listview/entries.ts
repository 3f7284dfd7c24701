// What somebody enters in the fields of a row belongs to its record, also while a search or another page hides that.
import $ from 'jquery';
import { Entries } from '../../core/Entries';
import '../../core/highlight';
import type { ListView } from './ListView';
import { markupOf } from './rows';
import { BOX } from './selection';
import type { ListRecord } from './settings';

/** The boxes that a template brings for the selection. */
const OWN_BOX = '.listview-checkbox';

export const entriesOf = (list: ListView): Entries<ListRecord> =>
  new Entries(list.element[0], {
    placeOf(element) {
      const row = list.rows.get().find((each) => each.contains(element));
      const record = row && list.drawn.get(row);
      return row && record && !element.closest(OWN_BOX) ? { record, part: 'row', element: row } : undefined;
    },
    markupOf: ({ record }) => markupOf(list, [record]),
    find: ({ record }) => [...list.drawn].find(([, each]) => each === record)?.[0],
    putBack({ element, record }, drawn) {
      $(element).removeClass('is-selected is-activated').unhighlight().find(BOX).remove();
      drawn.replaceWith(element);
      list.drawn.delete(drawn);
      list.drawn.set(element, record);
    },
  });

// Hiding and showing columns, and the dialog in which the user does it.
import $ from 'jquery';
import { SearchField } from '../../fields/searchfield/SearchField';
import { ListView } from '../../lists/listview/ListView';
import { translate } from '../../locale/translate';
import { Modal } from '../../overlays/modal/Modal';
import { renderColumns } from '../columns/widths';
import type { Datagrid } from '../Datagrid';
import { shownText } from '../formatters/markup';
import { spanOf } from '../rows/markup';

export function hideColumn(this: Datagrid, id: string): void {
  setHidden(this, id, true);
}
export function showColumn(this: Datagrid, id: string): void {
  setHidden(this, id, false);
}

/**
 * Both directions and the dialog come through here, so the drawn cells, the event and the saved
 * settings cannot drift apart.
 */
function setHidden(grid: Datagrid, id: string, isHidden: boolean): void {
  const { columns } = grid.settings;
  const index = grid.columnIdxById(id);
  const column = columns[index];
  // An unknown id finds no column, and an unset hidden counts as false. Returning here also keeps
  // a call that changes nothing from raising an event or saving.
  if (!column || Boolean(column.hidden) === isHidden) return;
  // An open edit in this column is settled first, while its cell is still shown.
  if (grid.edit?.cell === index) grid.settleCellEdit();
  column.hidden = isHidden;
  grid.clearCache();
  const rows = $(grid.drawn.flatMap(({ nodes }) => nodes));
  // Columns are counted from 1 in this attribute and hidden ones count too, so index 1 is looked
  // up as 2.
  const own = `[aria-colindex="${index + 1}"]`;
  // Cells of hidden columns stay in the rows and only change class, which is why showing a column
  // again needs no new cells.
  rows.children(own).add(grid.headerNodes().filter(own)).toggleClass('is-hidden', isHidden);
  // The cells of group footers, and a header that spans columns, depend on all the columns that are shown.
  if (grid.originalDataset) grid.renderRows();
  else renderColumns(grid);
  if (grid.hasColSpans) grid.renderHeader();
  grid.updateColumnGroup(index, !isHidden);
  grid.syncExpandableRowColspan();
  grid.activateFirstCell();
  grid.setScrollClass();
  // Comes after the drawing steps, so a listener finds the columns as they are now shown.
  grid.raise('columnchange', { type: isHidden ? 'hidecolumn' : 'showcolumn', index, columns });
  grid.saveUserSettings();
}

/** Fits the cells that fill a whole pane to the columns that are shown. */
export function syncExpandableRowColspan(this: Datagrid): void {
  // Each pane has its own count. With a and b frozen on the left, hiding b takes the span there
  // from 2 to 1.
  for (const { name, body } of this.panes)
    $(body)
      .children('.datagrid-expandable-row, .datagrid-virtual-row-top, .datagrid-virtual-row-bottom')
      .children()
      .attr('colspan', spanOf(this, name));
}

/**
 * What the dialog knows of a column. The hidden flag is a copy, which the selection handler has to
 * turn along with the column.
 */
interface Choice {
  id: string;
  name: string;
  hidden: boolean;
  hideable: boolean;
}
/**
 * The inverted sections work on what is absent: a column that is not hidden gets a check, and one
 * that is not hideable gets a disabled box.
 */
const TEMPLATE =
  '<ul>{{#dataset}}<li><a target="_self" tabindex="-1"><label class="inline check">' +
  '<input type="checkbox" class="checkbox" tabindex="-1" data-column-id="{{id}}"' +
  '{{^hidden}} checked{{/hidden}}{{^hideable}} disabled{{/hideable}}>' +
  '<span class="label-text">{{name}}</span></label></a></li>{{/dataset}}</ul>';

/**
 * A column without a name has nothing to show in the list and is left out. Hiding has to be
 * allowed explicitly, so an unset hideable locks the entry.
 */
const choicesOf = ({ settings }: Datagrid): Choice[] =>
  settings.columns.flatMap(({ id = '', name, hidden = false, hideable }) =>
    name ? { id, name: shownText(name), hidden, hideable: hideable === true } : [],
  );

export function personalizeColumns(this: Datagrid): void {
  if (this.columnChooser?.life === 'alive') return;
  // The id ties the label to the field and must be unique in the document, so a further grid adds
  // its own number when the plain one is taken.
  const id = document.getElementById('gridfilter') ? `gridfilter-${this.uid}-columns` : 'gridfilter';
  const field = $('<input class="searchfield" name="searchfield">').attr({
    id,
    placeholder: translate('SearchColumnName'),
  });
  const label = $('<label class="audible">').attr('for', id).text(translate('Search'));
  const list = $('<div class="listview alternate-bg" id="search-listview"><ul></ul></div>');
  const content = $('<div class="listview-search alternate-bg">').append(label, field).add(list);
  const modal = new Modal(document.body, {
    title: translate('PersonalizeColumns'),
    content,
    trigger: 'immediate',
    cssClass: 'full-width datagrid-columns-dialog',
    buttons: [{ text: translate('Close'), click: (_event, dialog) => dialog.close() }],
  });
  this.columnChooser = modal;
  this.isColumnsChanged = false;
  modal.own(new SearchField(field, { clearable: true, tabbable: false }));
  const view = modal.own(
    new ListView(list, {
      dataset: choicesOf(this),
      template: TEMPLATE,
      description: translate('PersonalizeColumns'),
      searchable: true,
      selectOnFocus: false,
      listFilterSettings: { filterMode: 'contains', searchableTextCallback: ({ name }: Choice) => name },
    }),
  );
  view.on('selected', (_event, { elem, selectedData }: { elem: JQuery; selectedData: Choice[] }) => {
    const [choice] = selectedData;
    // The press stands for a toggle and not for a lasting choice, so the list's own selection is
    // dealt with before the column is.
    view.select(elem, true);
    if (!choice?.hideable) return;
    this.isColumnsChanged = true;
    // The flag is turned in the list's data, so an item that a search draws again has the right
    // check.
    choice.hidden = !choice.hidden;
    setHidden(this, choice.id, choice.hidden);
    // The box is set from the data, since a press beside the box has not changed it.
    elem.find('input').prop('checked', !choice.hidden);
  });
  // A change of the checkbox itself is passed on to its item, so both ways end in the same
  // handler.
  view.on('change', 'input', ({ target }) => view.select($(target).closest('li')));
  modal.on('close', () => {
    this.isColumnsChanged = false;
  });
}

/**
 * Does nothing where no dialog was opened. Otherwise closing comes first and is brought to its end
 * before the dialog is destroyed.
 */
export function closeColumnChooser({ columnChooser }: Datagrid): void {
  columnChooser?.close();
  columnChooser?.finishClosing?.();
  columnChooser?.destroy();
}

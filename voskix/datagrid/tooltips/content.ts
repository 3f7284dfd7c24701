// What the tooltip of a header, a cell or an icon says, and where it stands.
import $ from 'jquery';
import { Environment } from '../../core/Environment';
import type { Target } from '../../core/elementOf';
import { escapeHTML } from '../../core/escape';
import { stripHTML } from '../../core/sanitize';
import type { Side } from '../../motion/place/PlacementObject';
import { type Column, fieldValue } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { shownText } from '../formatters/markup';
import { columnIndexOf } from '../rows/nodes';

/**
 * What showFor needs to decide whether a tooltip shows, and what showTooltip needs to draw and
 * place it. An empty content means that there is nothing to say, and then showFor hides the
 * tooltip instead.
 */
export interface GridTooltipData {
  /** Markup, which is cleaned when it is shown. */
  content: string;
  /** The element that the tooltip points at. */
  wrapper?: JQuery;
  extraClassList?: string[];
  placement?: Side;
  distance?: number;
  /**
   * showTooltip reads x and y only for a tooltip above or below its wrapper, where a given y
   * replaces distance. Beside the wrapper, distance alone counts.
   */
  x?: number;
  y?: number;
  isError?: boolean;
  textwidth?: number;
  /** The tooltip shows even where the text fits its cell. */
  forced?: boolean;
  headerText?: string;
}
/** What an element has to say: a text, or for rich text its markup. */
type Saying = Omit<GridTooltipData, 'content'> & { text: string; markup?: string };

/**
 * Under this key a target element holds its GridTooltipData, while the tooltip element itself
 * holds just true.
 */
export const DATA_KEY = 'gridtooltip';
export const FILTER_BUTTON = '.datagrid-filter-wrapper .btn-menu';
export const HEADER_ICON = '.datagrid-header-icon';
export const COLUMN_WRAPPER = '.datagrid-column-wrapper';
const ICON_GAP_PX = 8;
const LEVEL_PX = 30;

/** A width as a length for a style. */
export const setUnit = (width: number | string): string =>
  /^[\d.]+$/.test(`${width}`) ? `${width}px` : `${width}`;

/**
 * Finds the element to point at and the side. Parts of a header point at themselves, an ordinary
 * cell at its inner wrapper, and an icon or a row status at the whole cell, from the right. The
 * header parts are tested first, so a header icon never reaches the rule for icons in cells.
 */
function positionOf(element: JQuery): Omit<GridTooltipData, 'content'> {
  if (element.is(`th, ${COLUMN_WRAPPER}, ${FILTER_BUTTON}, ${HEADER_ICON}`))
    return {
      wrapper: element,
      placement: element.is(`${COLUMN_WRAPPER}, ${HEADER_ICON}`) ? 'top' : 'bottom',
      ...(element.is(`${FILTER_BUTTON}, ${HEADER_ICON}`) && { distance: 15 }),
    };
  if (!element.is('.rowstatus-cell, .icon')) return { wrapper: element.children('.datagrid-cell-wrapper') };
  const cell = element.closest('td');
  return {
    wrapper: cell,
    placement: 'right',
    isError: cell.parent().is('.rowstatus-row-error, .rowstatus-row-dirtyerror'),
  };
}

/** Takes a title off its element, so that the browser does not show it as well. */
function takeTitle(element: JQuery): string {
  // The title can be read only once, as the next line removes it. From then on the text lives in
  // the data that cacheTooltip stores.
  const title = element.attr('title') ?? '';
  element.removeAttr('title');
  return title;
}

/**
 * Finds the text by trying the sources in order, and the first that fits wins: rich text, a link's
 * title, the element's own title, then the special elements, a chosen list entry, and last the
 * plain text. Without forced, the text shows only where it is wider than its space.
 */
function sayingOf(grid: Datagrid, element: JQuery, wrapper: JQuery, column: Column): Saying {
  const rich = element.find('.is-editor.content-tooltip');
  if (rich.length) {
    // The clone is shown outside its cell, so it needs a width of its own: the one set for the
    // editor, or else that of the cell. A bare 240 becomes 240px.
    const width = setUnit(String(column.editorOptions?.width ?? element.outerWidth() ?? ''));
    const markup = rich.clone().css({ width }).prop('outerHTML');
    return { text: rich.text().trim(), markup, extraClassList: ['popover', 'alternate', 'content-tooltip'] };
  }
  const link = element.find('a[title]').first();
  if (link.attr('title')) return { text: takeTitle(link), forced: true };
  if (element.attr('title')) {
    const text = takeTitle(element);
    // A disabled row button gives an empty text, so no tooltip shows, though its title has been
    // taken off all the same.
    return { text: element.has('.row-btn[disabled]').length ? '' : text, forced: true };
  }
  // The message is read from the row's item, not from the page, so it is the current one. A row
  // without a status gives an empty text.
  if (element.is('.icon-rowstatus'))
    return { text: String(grid.lineOf(element)?.item.rowStatus?.tooltip ?? ''), forced: true };
  if (element.is(`th, ${COLUMN_WRAPPER}`))
    return { text: element.find('.datagrid-header-text:not(.audible)').text().trim() };
  if (element.is(FILTER_BUTTON)) return { text: operatorOf(element), forced: true };
  if (element.is(HEADER_ICON))
    return {
      text: stripHTML(column.headerIconTooltip),
      headerText: element.prev().text().trim(),
      forced: true,
    };

  const [select] = wrapper.find<HTMLSelectElement>('select');
  // An index of 0 or -1 falls through to the plain text below, from which the select itself is
  // removed.
  if (select && select.selectedIndex > 0)
    return { text: Environment.features.touch ? '' : (select.selectedOptions[0]?.text.trim() ?? '') };
  const shown = wrapper.has('.datagrid-expand-btn, .datagrid-tree-node').length
    ? wrapper.children('span').last()
    : wrapper;
  // The removal works on a clone, so the live cell keeps its hidden parts and its select; end()
  // steps back from the removed parts to the clone.
  return { text: shown.clone().find('.audible, .hidden, select').remove().end().text().trim() };
}

function operatorOf(button: JQuery): string {
  const filter = button.closest('.datagrid-filter-wrapper');
  if (filter.has('.dropdown.is-disabled, input:disabled, button:disabled').length) return '';
  // The menu of a running popupmenu control comes first; the markup inside the filter is the
  // fallback until there is one.
  const menu: JQuery = button.data('popupmenu')?.menu ?? filter.find('.popupmenu');
  return menu.find('.is-checked').text().trim();
}

/**
 * Adds up the pixels that the content needs in one line. A text of 120 in an ellipsis cell with
 * one visible icon of 16 needs 120 + 8 + 16 + 8 = 152, and at level 2 of a tree 60 more, so 212.
 */
function widthOf(grid: Datagrid, element: JQuery, wrapper: JQuery, text: string): number {
  const own = grid.calculateTextRenderWidth(text, element.closest('th').length > 0);
  if (element.is('th') || wrapper.has('select').length) return own;
  const [title] = element.filter(COLUMN_WRAPPER).find('.datagrid-header-text');
  const icons = element.find('.icon:visible').get();
  const isInTree =
    grid.settings.treeGrid && wrapper.has('.datagrid-tree-node, .datagrid-expand-btn').length > 0;
  return (
    (title && title.scrollWidth > title.clientWidth ? title.scrollWidth : own) +
    (element.closest('th, td').is('.text-ellipsis') ? ICON_GAP_PX : 0) +
    icons.reduce((sum, icon) => sum + icon.getBoundingClientRect().width + ICON_GAP_PX, 0) +
    (isInTree ? LEVEL_PX * Number(element.closest('tr').attr('aria-level') ?? 0) : 0)
  );
}

/**
 * Joins position and text into the data. Later spreads win: what sayingOf returns overrides the
 * position, and the column's tooltipOptions override everything.
 */
function compute(grid: Datagrid, element: JQuery): GridTooltipData {
  const cell = columnIndexOf(element.closest('td, th'));
  const column = grid.columnSettings(cell);
  const position = positionOf(element);
  const wrapper = position.wrapper ?? element;
  const { text, markup, ...saying } = sayingOf(grid, element, wrapper, column);
  const heading = saying.headerText
    ? `<p class="align-text-left text-strong">${escapeHTML(saying.headerText)}</p>`
    : '';
  // An empty text empties the content even where there is markup. Plain text is escaped here,
  // whereas rich markup goes in as it is and is cleaned in showTooltip.
  const data: GridTooltipData = {
    ...position,
    ...saying,
    content: text && (markup ?? `${heading}<p>${escapeHTML(text)}</p>`),
    textwidth: text ? widthOf(grid, element, wrapper, text) : 0,
    extraClassList: [
      ...(saying.extraClassList ?? []),
      ...(element.attr('tooltipClass')?.match(/\S+/g) ?? []),
    ],
  };
  // Only the cell itself asks the column's function; an icon inside the cell keeps its own text.
  const line = element.is('td') ? grid.lineOf(element) : undefined;
  if (typeof column.tooltip === 'function' && line?.kind === 'data') {
    const value = fieldValue(line.item, column.field);
    // The function's answer replaces whatever was found above, even when it is empty: null,
    // undefined and '' all mean that this cell shows no tooltip.
    data.content = String(column.tooltip(line.index, cell, value, column, line.item, grid) ?? '');
    data.textwidth = grid.calculateTextRenderWidth(shownText(data.content)) + 20;
    data.forced = data.content !== '';
  }
  return { ...data, ...column.tooltipOptions };
}

/** Keeps the data of an element's tooltip with the element: that which is given, or else worked out. */
export function cacheTooltip(this: Datagrid, target: Target, given?: GridTooltipData): GridTooltipData {
  const element = $(target as HTMLElement);
  const data = given ?? compute(this, element);
  element.data(DATA_KEY, data);
  return data;
}

/**
 * After this the next showing works the data out anew.
 */
export function removeTooltipData(target: Target): void {
  $(target as HTMLElement).removeData(DATA_KEY);
}

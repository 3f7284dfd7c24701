// The menus that a grid opens: for a row, for the header, and under a cell's button.
import { controlOf } from '../core/Control';
import { PopupMenu } from '../overlays/popupmenu/PopupMenu';
import type { PopupMenuSettings } from '../overlays/popupmenu/settings';
import { setTabStop } from './activeCell';
import type { Column } from './columns/column';
import type { Datagrid } from './Datagrid';

/** Opens a menu that ends when it closes. The trigger is a cell, or lies in one. */
function openMenu(
  grid: Datagrid,
  trigger: JQuery,
  namespace: string,
  settings: Partial<PopupMenuSettings>,
  onSelected?: Column['selected'] | null,
): void {
  grid.closePrevPopupmenu();
  const cell = trigger.closest('td, th');
  trigger.off(`.${namespace}`).on(`selected.${namespace}`, (event, anchor: JQuery) => {
    // On the grid's element this event means that rows were selected.
    event.stopPropagation();
    onSelected?.(event, anchor);
  });
  grid.openMenu = new PopupMenu(trigger, {
    trigger: 'immediate',
    attachToBody: true,
    returnFocus: () => cell[0]?.focus(),
    ...settings,
  });
}

export function openCellMenu(grid: Datagrid, cell: JQuery, { menuId, selected }: Column): void {
  const button = cell.find('button').first();
  if (button.length) openMenu(grid, button, 'gridpopupbtn', { menuId, offset: { x: 0, y: 5 } }, selected);
}

export function openContextMenu(grid: Datagrid, cell: JQuery, event: JQuery.ContextMenuEvent): void {
  const { settings } = grid;
  const [namespace, menuId, beforeOpen, onSelected] = cell.is('th')
    ? ([
        'gridpopupth',
        settings.headerMenuId,
        settings.headerMenuBeforeOpen,
        settings.headerMenuSelected,
      ] as const)
    : (['gridpopuptr', settings.menuId, settings.menuBeforeOpen, settings.menuSelected] as const);
  if (!menuId) return;
  event.preventDefault();
  if (cell.is('td')) grid.setActiveCell(cell);
  // A header can take the focus back only as the tab stop.
  else setTabStop(grid, cell);
  openMenu(grid, cell, namespace, { menuId, beforeOpen, eventObj: event }, onSelected);
}

export function closePrevPopupmenu(this: Datagrid): void {
  const menu = this.openMenu;
  this.openMenu = undefined;
  if (!menu || controlOf(menu.element, 'popupmenu') !== menu) return;
  menu.close();
  if (controlOf(menu.element, 'popupmenu') === menu) menu.destroy();
}

export function closePopupmenuOnPaging(this: Datagrid): void {
  this.closePrevPopupmenu();
  for (const button of this.element.add(this.toolbar).find('.btn-menu.is-open, .btn-actions.is-open'))
    controlOf(button, 'popupmenu')?.close();
}

// The marks by which a tab or a folded section shows that a field inside it has a message.
import $ from 'jquery';
import { createIcon } from '../core/icons';
import { controlling } from './fields';
import { classOf } from './messages/store';
import { typeOf, type ValidationType } from './Validation';

/** What shows a state of its own by the classes that messages have. */
const COLOURED = '.tag, .badge, .tree-badge, .bar, .notification';

const linksTo = (scope: JQuery, id: string): JQuery =>
  scope.find('a').filter((_index, link) => link.getAttribute('href') === `#${id}`);

function mark(target: JQuery, { type, icon = type }: ValidationType, isOn: boolean): void {
  const icons = target.toggleClass(`is-${type}`, isOn).find(`.icon-${type}`);
  if (!isOn) icons.remove();
  else if (!icons.length) target.append(createIcon({ icon, classes: `icon-${type} validation-mark` }));
}

/** The tab of a panel. One that has moved into a menu is marked there, and on the tab that opens the menu. */
function tabOf(container: JQuery, panel: JQuery, id: string) {
  const tab = linksTo(container.find('.tab-list'), id).closest('.tab');
  if (tab.length)
    return { target: tab.find('.count').length ? tab.find('.count') : tab, entry: $(), panels: panel };
  const entry = linksTo($('.popupmenu'), id).first();
  const menu = entry.closest('.popupmenu');
  const others = [...menu.find('a[role^="menuitem"][href^="#"]')].flatMap(
    (link) => document.getElementById(link.getAttribute('href')?.slice(1) ?? '') ?? [],
  );
  const opener = controlling($('.tab-list .tab, .tab-list .tab > a'), menu.attr('id')).closest('.tab');
  return { target: opener, entry, panels: panel.add(others) };
}

export function setIconOnParent(field: JQuery, typeName?: string): void {
  const type = typeOf(typeName);
  const hasMessage = (scope: JQuery): boolean =>
    scope.find(`.${classOf(type.type)}`).not(COLOURED).length > 0;
  const row = field.closest('.row.flex-align-bottom');
  row.toggleClass('has-messages', hasMessage(row));

  const panel = field.closest('.tab-panel, .expandable-pane');
  const id = panel.attr('id');
  const found = field.closest('.tab-container, .tab-panel-container, .expandable-area');
  const container = found.is('.tab-panel-container') ? found.prevAll('.tab-container').first() : found;
  if (!id || !container.length) return;
  if (container.is('.expandable-area')) {
    mark(controlling(container.find('.expandable-header'), id).find('.title'), type, hasMessage(panel));
    return;
  }
  const { target, entry, panels } = tabOf(container, panel, id);
  mark(entry, type, hasMessage(panel));
  mark(target, type, hasMessage(panels) && !container.hasClass('module-tabs'));
}

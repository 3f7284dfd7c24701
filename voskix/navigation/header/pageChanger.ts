// The page changer: the menu in which the user picks a theme, its mode, or the colour of the header.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { translate } from '../../locale/translate';
import { personalization } from '../../themes/personalize/Personalize';
import { theme } from '../../themes/theme';
import type { Header } from './Header';
import { type Chosen, elementOfChoice } from './titleMenu';

const palette = () => Object.values(theme.personalizationColors());

function fillColors(placeholder: JQuery): void {
  if (!placeholder.parent().is('.popupmenu'))
    placeholder.before($('<li class="heading" role="presentation">').text(translate('Personalization')));
  const items = palette().map(({ id, name, value }) =>
    $('<li class="is-selectable">')
      .toggleClass('is-checked is-default', id === 'default')
      .append($('<a href="#">').attr('data-rgbcolor', value).text(name)),
  );
  placeholder.before(items).remove();
}

/** Checks the entry with this value in all menus of the page, and no other of its kind. */
function check(attribute: string, value: string): void {
  for (const link of $(`.popupmenu [${attribute}]`))
    $(link)
      .closest('li')
      .toggleClass('is-checked', link.getAttribute(attribute)?.toLowerCase() === value.toLowerCase());
}

function checkWhatIsInUse(): void {
  const [prefix, family, mode = ''] = theme.currentTheme.id.split('-');
  check('data-theme-name', `${prefix}-${family}`);
  check('data-theme-mode', mode);
  const { colors } = personalization.settings;
  const color = typeof colors === 'string' ? colors : colors?.header;
  if (color) check('data-rgbcolor', `#${color.replace('#', '')}`);
}

function apply(link: JQuery, menu: JQuery): void {
  const checked = (attribute: string) => menu.find(`.is-checked > [${attribute}]`).attr(attribute);
  const id = link.attr('data-theme');
  if (link.is('[data-theme-name], [data-theme-mode]')) {
    const [name, mode] = [checked('data-theme-name'), checked('data-theme-mode')];
    if (name && mode) personalization.setTheme(`${name}-${mode}`);
  } else if (id) personalization.setTheme(id);
  else if (link.parent().is('.is-default')) personalization.setColorsToDefault();
  else personalization.setColors(link.attr('data-rgbcolor'));
}

export function initPageChanger(this: Header): void {
  this.changer = this.element.find('.page-changer');
  const popup = controlOf(this.changer, 'popupmenu');
  if (!popup) return;
  const { menu } = popup;
  const placeholders = menu.find('li.personalization-colors');
  for (const placeholder of placeholders) fillColors($(placeholder));
  checkWhatIsInUse();
  popup.markupItems();
  // The toolbar's more menu holds a copy of the entries.
  if (placeholders.length && this.changer.is('.buttonset *')) this.toolbarAPI?.updated();

  this.off('.changer');
  this.listen(this.changer, 'selected.changer', (event, chosen: Chosen) => {
    event.preventDefault();
    apply(elementOfChoice(chosen), menu);
  });
}

/** Gives the colours of the menu the values that they have in the present theme, and checks what the page has chosen. */
export function updatePageChanger(this: Header): void {
  const links = controlOf(this.changer, 'popupmenu')?.menu.find('[data-rgbcolor]');
  for (const [index, { value }] of palette().entries()) links?.eq(index).attr('data-rgbcolor', value);
  checkWhatIsInUse();
}

export function removePageChanger(header: Header): void {
  const { changer } = header;
  header.changer = undefined;
  if (!changer?.length) return;
  const menu = controlOf(changer, 'popupmenu')?.menu;
  header.changeToolbar(() => {
    controlOf(changer, 'popupmenu')?.destroy();
    changer.add(menu ?? []).remove();
  });
}

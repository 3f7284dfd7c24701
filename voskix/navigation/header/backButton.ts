// The title button. At the top level it opens the application menu, and below that it leads back.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import '../../page/listeners';
import '../applicationmenu/ApplicationMenu';
import { audibleText } from '../../core/audibleText';
import type { Header } from './Header';

const MENU_ICON = '.icon.app-header';
/**
 * The uid in the namespace lets `off` remove this header's handler alone: uid 7 gives
 * `click.header.7`.
 */
const clickOf = (header: Header): string => `click.header.${header.uid}`;

function addBackButton(header: Header): void {
  const title = header.toolbarElem.find('.title').first();
  header.backButton = $('<button type="button" class="btn-icon back-button">').append(
    audibleText(translate('Drillup')),
    createIcon('arrow-left'),
  );
  // In a flex toolbar the button needs a section of its own before the title. A section that
  // already stands there is used.
  if (header.settings.useFlexToolbar && !title.prev().is('.toolbar-section'))
    title.before('<div class="toolbar-section">');
  (header.settings.useFlexToolbar ? title.prev() : title).prepend(header.backButton);
}

export function buildTitleButton(this: Header): void {
  if (!this.toolbarElem.length) return;
  // A button is made only below the top level and only if the page has none. `changeToolbar` lets
  // the toolbar read the new markup.
  if (this.levelsDeep.length > 1 && !this.hasTitleButton) this.changeToolbar(() => addBackButton(this));
  // Read after that step, so that it includes a button made just now.
  const { titleButton } = this;
  this.toolbarElem.addClass('has-title-button');
  // The arrow takes the place of any icon that the page has given the button.
  for (const icon of titleButton.not(this.backButton ?? []).find('.icon'))
    this.backMarks.setClass(icon, 'app-header', true);
  // This must follow the loop, since it matches only icons with `app-header`. The made button's
  // arrow has no such class and keeps its audible text as its name.
  titleButton.find(MENU_ICON).addClass('go-back');
  for (const button of titleButton.has('.go-back'))
    this.backMarks.setAttribute(button, 'aria-label', translate('Drillup'));

  const host = $('#application-menu');
  const menu = controlOf(host, 'applicationmenu');
  if (menu) menu.modifyTriggers([titleButton], false, true);
  else host.applicationmenu({ triggers: [titleButton] });
  this.handleTitleButtonEvents();
}

export function handleTitleButtonEvents(this: Header): void {
  unbindTitleButton(this);
  // Being bound first, this handler can stop the click before the application menu's handler sees
  // it. At the top level it returns early, and the click opens the menu.
  this.titleButton.bindFirst(clickOf(this), (event) => {
    if (this.levelsDeep.length < 2) return;
    event.stopImmediatePropagation();
    this.drillup();
  });
}

export function unbindTitleButton(header: Header): void {
  header.titleButton.off(clickOf(header));
}

/** Makes the title button what it was. One that the header has made leaves: there is no way back from the top. */
export function removeButton(this: Header): void {
  // Kept in a constant because the field is cleared below.
  const { backButton } = this;
  this.titleButton.find(MENU_ICON).removeClass('go-back');
  this.backMarks.unwind();
  if (!backButton) return;
  controlOf($('#application-menu'), 'applicationmenu')?.modifyTriggers([backButton], true, true);
  this.changeToolbar(() => {
    const section = backButton.parent('.toolbar-section');
    backButton.remove();
    // A section that holds anything else stays.
    section.filter(':empty').remove();
    this.backButton = undefined;
    this.toolbarElem.removeClass('has-title-button');
  });
}

/**
 * Unlike `removeButton`, this leaves a button that the header has made in the toolbar.
 */
export function removeBackButton(this: Header): void {
  if (this.hasTitleButton) this.element.find('.go-back').removeClass('go-back');
  this.backMarks.unwind();
}

// The panel's header: a toolbar with the title, the buttons and the close button.
import $ from 'jquery';
import { audibleText } from '../../core/audibleText';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { ContextualActionPanel } from './ContextualActionPanel';

/** A panel's bar. The bars of an editor and a table in its form stay theirs. */
export const TOOLBAR = ':is(.toolbar, .flex-toolbar):not(.editor-toolbar, .datagrid-toolbar)';

const section = (classes: string): JQuery => $('<div class="toolbar-section">').addClass(classes);

/** The button whose menu has what the bar has no room for. */
const moreSection = (): JQuery =>
  section('more').append(
    $('<button type="button" class="btn-actions">').append(
      createIcon('more'),
      audibleText(translate('More')),
    ),
    '<ul class="popupmenu"></ul>',
  );

export function buildToolbar({ title, settings }: ContextualActionPanel): JQuery {
  const { centerTitle, useFlexToolbar, buttons } = settings.modalSettings;
  const heading = section('title').append(title ? $('<h2>').text(title) : []);
  const search = buttons?.some(({ type }) => type === 'input') ? section('search') : $();
  const flex = $('<div class="flex-toolbar">');
  if (centerTitle && title)
    return flex.append(
      section('static'),
      heading.addClass('center-text'),
      search,
      section('buttonset static'),
    );
  if (useFlexToolbar) return flex.append(heading, search, section('buttonset'), moreSection());
  return $('<div class="toolbar">').append(
    heading.toggleClass('center-text', !!centerTitle),
    '<div class="buttonset">',
  );
}

/** Finds the header's close buttons, or makes one if the settings ask for it. */
export function findCloseButton({ header, toolbar, settings }: ContextualActionPanel): JQuery {
  const found = header.find('.btn-close, [name="close"], button.close-button');
  const { showCloseBtn, useFlexToolbar } = settings.modalSettings;
  if (found.length || !showCloseBtn) return found;
  const button = $('<button type="button" class="btn-close">')
    .attr('title', translate('Close'))
    .append(createIcon('close'), audibleText(translate('Close')));
  const buttonset = toolbar.find('.buttonset').first();
  if (!useFlexToolbar) return button.appendTo(buttonset.length ? buttonset : toolbar);
  const [before] = [...toolbar.find('.toolbar-section.more'), ...buttonset];
  const place = section('static').append(button).appendTo(toolbar);
  if (before) place.insertAfter(before);
  return button;
}

export function showTitle(self: ContextualActionPanel, title: string): void {
  self.title = title;
  const section = self.toolbar.find('.title').first();
  const heading = section.find('h1, h2, h3').first();
  (heading.length ? heading : $('<h2>').appendTo(section)).text(title);
}

/** Draws the dialog's buttons anew, from its present settings. The close button stays beside them. */
export function replaceButtons({ closeButton, toolbar, modalAPI, settings }: ContextualActionPanel): void {
  const place = closeButton.parent();
  closeButton.detach();
  modalAPI?.addButtons(settings.modalSettings.buttons ?? []);
  place.append(closeButton);
  (controlOf(toolbar, 'toolbarflex') ?? controlOf(toolbar, 'toolbar'))?.updated();
}

// A dialog's markup: built around given content, or taken from the page.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { sanitizeHTML } from '../../core/sanitize';
import { Locale } from '../../locale/Locale';
import { leavePlace } from '../../page/away';
import '../tooltip/Tooltip';
import { audibleText } from '../../core/audibleText';
import { showCloseRoom } from './layout';
import type { Modal } from './Modal';
import type { ModalContent } from './settings';

const TITLE_TAGS = '<div><span><a><small><img><svg><i><b><use><br><strong><em>';
const FRAME =
  '<div class="modal"><div class="modal-content"><div class="modal-header"><h1 class="modal-title"></h1></div>' +
  '<div class="modal-body-wrapper"><div class="modal-body"></div></div></div></div>';
const BARS = ['one', 'two', 'three', 'four', 'five']
  .map((name) => `<div class="bar ${name}"></div>`)
  .join('');
const BUSY =
  '<div class="overlay busy modal-busy"></div>' +
  '<div class="busy-indicator-container blocked-ui modal-busy" aria-live="polite" role="status">' +
  `<div class="busy-indicator active">${BARS}</div><span>Loading...</span></div>`;

/** The nodes of a content. Markup is cleaned, and is never taken for a selector. */
export const nodesOf = (content: ModalContent): JQuery =>
  typeof content === 'string'
    ? ($('<div>').html(sanitizeHTML(content.trim())).contents() as JQuery)
    : $(content);

export function reveal(content: JQuery): void {
  content
    .filter('*')
    .removeClass('hidden is-hidden')
    .filter((_index, each) => each.style.display === 'none')
    .css('display', '');
}

export const closeButton = (tooltipKey = 'Close'): JQuery =>
  $('<button type="button" class="btn-icon btn-close">')
    .attr('title', Locale.translate(tooltipKey, { showBrackets: false }))
    .append(createIcon('close'), audibleText(Locale.translate('Close')));

function buildFrame(modal: Modal): JQuery {
  const { maxWidth, id, attributes } = modal.settings;
  const frame = $(FRAME);
  if (maxWidth) frame.children().css('max-width', `${maxWidth}px`);
  if (id) addAttributes(frame.attr({ id }), modal, attributes);
  return frame;
}

function addCloseButton(modal: Modal): void {
  const { attributes, closeBtnTooltip } = modal.settings.closeBtnOptions;
  const button = modal.own(
    closeButton(closeBtnTooltip).appendTo(modal.element.find('.modal-content').first()),
  );
  addAttributes(button, modal, attributes);
  modal.listen(button, 'click', () => modal.cancel());
  modal.childControl(button, 'tooltip');
  showCloseRoom(modal);
}

export function drawTitle({ element, settings }: Modal): void {
  const { title, icon, iconClass } = settings;
  const heading = element.find('.modal-title').first();
  if (title) DOM.html(heading, title, TITLE_TAGS);
  if (icon && !heading.find('svg.icon').length)
    heading.prepend(createIcon({ icon, classes: iconClass ? `icon-${iconClass}` : '' }));
}

function addRow(modal: Modal): void {
  if (modal.isCAP) modal.addButtons(modal.settings.buttons);
  else modal.renderButtonset();
}

/** Builds the dialog around the setting `content`, or for the content that `beforeShow` will give. */
export function appendContent(this: Modal): void {
  const { content: given, beforeShow, cssClass, showCloseBtn } = this.settings;
  const content = given ? nodesOf(given) : $();
  const standing = content.is('.modal')
    ? content.filter('.modal')
    : content.parent('.modal-body').closest('.modal');
  const dialog = standing.length ? standing.first() : buildFrame(this);
  this.element = dialog;
  this.ownsFrame = !standing.length && (!given || typeof given === 'string');
  if (!standing.length) {
    for (const each of content.filter('*')) leavePlace(each, dialog[0]);
    dialog.find('.modal-body').append(content);
  }
  if (!beforeShow) reveal(content);
  else this.busyIndicator = this.own($(BUSY).appendTo(document.body));
  const isPlaced = dialog.parent().is('.modal-wrapper') || (standing.length > 0 && !content.is('.modal'));
  if (!isPlaced) {
    if (standing.length) leavePlace(dialog[0] as Element);
    dialog.appendTo(document.body);
  }
  dialog.addClass(cssClass ?? '');
  this.registerModal();

  drawTitle(this);
  this.reStructure();
  addRow(this);
  if (showCloseBtn && !this.isCAP && !this.closeBtn.length) addCloseButton(this);
}

/** Takes a dialog from the page's markup, and hides it at the end of the body. */
export function adoptMarkup(modal: Modal): void {
  if (!modal.isCAP) drawTitle(modal);
  modal.reStructure();
  addRow(modal);
  modal.element.toggleClass('hide-underneath', modal.settings.hideUnderneath);
  modal.registerModal();
  for (const dialog of modal.element) leavePlace(dialog);
  modal.element.appendTo(document.body).css('display', 'none');
}

/** Brings the page's markup into the shape of a built dialog. */
export function reStructure(this: Modal): void {
  const { element } = this;
  const body = element.find('.modal-body').first();
  if (!body.parent().is('.modal-body-wrapper')) body.wrap('<div class="modal-body-wrapper">');
  body.children('hr:first-child').insertAfter(element.find('.modal-header').first());
  const row = element.find('.modal-buttonset').first();
  if (body.length && !row.parent().is('.modal-content')) row.insertAfter(body.parent());
}

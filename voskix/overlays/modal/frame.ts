// A dialog's markup: built around given content, or taken from the page.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { sanitizeHTML } from '../../core/sanitize';
import { Locale } from '../../locale/Locale';
import { clearLeftOver, moveToBody } from '../../page/away';
import { findComponentsOnElements } from '../../page/findComponents';
import { dropWaiting } from '../../validation/validate';
import '../tooltip/Tooltip';
import { audibleText } from '../../core/audibleText';
import { borrow, lend } from '../lending';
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

/**
 * Brings the dialog to the end of the body, and what it was given into it. Both go back by `leavePage`, and may have gone
 * before: with their part of the page, or into another dialog.
 */
export function enterPage(modal: Modal): void {
  const [dialog] = modal.element;
  if (!dialog) return;
  modal.giveBack ??= borrow(dialog);
  if (!modal.element.parent().is('body, .modal-wrapper')) moveToBody(dialog);
  showGiven(modal);
}
/** Has the rules count again for the fields that a closing has silenced. What they were asked meanwhile is dropped. */
export function endSilence(modal: Modal): void {
  dropWaiting(modal.silencedFields.removeClass('disable-validation'));
  modal.silencedFields = $();
}
/** Sends the dialog back to where it came from. One that came from nowhere leaves the page; what the page has removed stays out. */
export function leavePage(modal: Modal): void {
  endSilence(modal);
  modal.giveBackContent?.();
  modal.giveBack?.(modal.element.parent().length > 0);
  modal.giveBackContent = modal.giveBack = undefined;
}

function showGiven(modal: Modal): void {
  // A panel around an inline frame has no body of its own.
  const [body] = [...modal.element.find('.modal-body'), ...modal.element];
  if (!body || (modal.giveBackContent && [...modal.given].every((each) => body.contains(each)))) return;
  modal.giveBackContent?.();
  modal.giveBackContent = lend(modal.given, body);
}
/** Shows another content. The page's own elements go back to their places, with their handlers and what was typed. */
export function takeContent(modal: Modal, content: ModalContent): void {
  const body = modal.element.find('.modal-body').first();
  modal.giveBackContent?.();
  modal.giveBackContent = undefined;
  findComponentsOnElements(body.find('*'), 'destroy', [], true);
  body.empty();
  modal.given = nodesOf(content);
  enterPage(modal);
}

/** Builds the dialog around the setting `content`, or for the content that `beforeShow` will give. */
export function appendContent(this: Modal): void {
  const { content: given, beforeShow, cssClass, showCloseBtn } = this.settings;
  const content = given ? nodesOf(given) : $();
  const standing = content.is('.modal')
    ? content.filter('.modal')
    : content.parent('.modal-body').closest('.modal');
  this.element = standing.length ? standing.first() : buildFrame(this);
  this.isGuest = true;
  if (!content.is('.modal')) this.given = content;
  if (beforeShow) this.busyIndicator = this.own($(BUSY).appendTo(document.body));
  enterPage(this);
  this.element.addClass(cssClass ?? '');
  this.registerModal();

  drawTitle(this);
  this.reStructure();
  addRow(this);
  if (showCloseBtn && !this.isCAP && !this.closeBtn.length) addCloseButton(this);
}

/** Takes a dialog from the page's markup, and hides it at the end of the body. */
export function adoptMarkup(modal: Modal): void {
  clearLeftOver(); // the dialog of an earlier drawing has the same ids
  if (!modal.isCAP) drawTitle(modal);
  modal.reStructure();
  addRow(modal);
  modal.element.toggleClass('hide-underneath', modal.settings.hideUnderneath);
  enterPage(modal);
  modal.registerModal();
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

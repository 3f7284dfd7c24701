// Edit mode: switching it, and removing and moving cards.
import $ from 'jquery';
import { askOnce, unlessRefused } from '../../core/answers';
import { audibleText } from '../../core/audibleText';
import { isRTL } from '../../core/direction';
import { createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { Homepage } from './Homepage';
import { bindResizing, removeHandles } from './resizing';
import { CARDS } from './settings';
import { tellChange } from './tellChange';

const GUIDE =
  '<div class="drop-indicator"><div class="edge"></div><div class="line"></div><div class="edge"></div></div>';

/**
 * Undoes what a former run has bound and added before it looks at the mode, so it can be run again
 * without doubling buttons, handles or handlers.
 */
export function initEdit(this: Homepage): void {
  // The setting decides only while `editing` is null or undefined; a mode switched since then
  // outlives another run.
  this.editing ??= this.settings.editing;
  const cards = this.element.find(CARDS);
  this.off('.card .card-remove .handle');
  this.guide.remove();
  this.element.find('.card-remove').remove();
  removeHandles(this);
  this.setAttr(cards, { draggable: this.editing });
  if (!this.editing) {
    this.setClass(cards, 'editable-hover-border', false);
    this.setStyle(this.cards, { cursor: 'auto' });
    return;
  }
  this.setStyle(cards, { cursor: 'move' });
  this.guide = $(GUIDE);
  for (const card of cards.not('.no-remove'))
    $(card).children('.widget-header').first().before(removeButton());
  // A click made with the keyboard has a `detail` of 0, while one made with the pointer counts its
  // presses there.
  this.on('click.card-remove', '.card-remove', ({ currentTarget, detail }) =>
    askToRemove(this, $(currentTarget).parent(), Boolean(detail)),
  );
  bindResizing(this);
  bindMoving(this);
}

const removeButton = (): JQuery =>
  $('<button type="button" class="card-remove">').append(
    audibleText(translate('RemoveWidget')),
    createIconElement('close').attr({ icon: 'close', 'vosk-icon': '' }),
  );

function askToRemove(page: Homepage, card: JQuery, byPointer: boolean): void {
  const { onBeforeRemoveCard } = page.settings;
  // A handler that returns nothing refuses the removal, since undefined becomes false; a promise
  // is truthy and is passed on as it is.
  const ask = (): unknown =>
    typeof onBeforeRemoveCard === 'function' ? onBeforeRemoveCard(card) || false : true;
  const remove = (): void => {
    // The answer may come late, when the card has already lost its place; then there is nothing to
    // remove or tell.
    if (card.parent().length) removeCard(page, card, byPointer);
  };
  askOnce(page, { about: card[0], step: 'remove', ask }, (answer) => unlessRefused(answer, remove));
}

function removeCard(page: Homepage, card: JQuery, byPointer: boolean): void {
  // The card loses its handlers with its place in the page, so a copy hears the event for it.
  const copy = card.clone(true);
  // The buttons are listed before the removal, so the neighbours can still be found by index: of
  // three buttons with the last one focused, index 3 is empty and the focus goes to index 1.
  const buttons = page.element.find('.card-remove');
  const focused = buttons.index(card.find('.card-remove:focus'));
  card.remove();
  // Who has pressed with the pointer would remove the neighbour with the next Enter.
  if (focused >= 0 && !byPointer) (buttons[focused + 1] ?? buttons[focused - 1])?.focus();
  tellChange(page, 'removecard', card, [page.element, copy]);
}

function bindMoving(page: Homepage): void {
  const { guide } = page;
  let dragged: JQuery | undefined;
  const isBefore = (card: JQuery, other: JQuery): boolean => card.nextAll().is(other);

  page.on('dragstart.card', CARDS, ({ target, currentTarget }) => {
    if (target !== currentTarget) return;
    dragged = $<HTMLElement>(currentTarget);
    page.setClass(dragged, 'is-dragging');
    page.setStyle(dragged, { opacity: '0.99' });
  });
  // Between the cards too, a card that is let go is dropped: the browser counts anything else as given up.
  page.on('dragover.card drop.card', (event) => {
    if (dragged) event.preventDefault();
  });
  page.on('dragenter.card', CARDS, (event) => {
    event.preventDefault();
    const card = $<HTMLElement>(event.currentTarget);
    // A card moves among its siblings only: never into a list of cards, or out of one.
    if (!dragged?.parent().is(card.parent()) || (card.is(dragged) && !guide.parent().length)) return;
    // Left to right, a card dragged to a later one lands after it, so the guide goes to the right
    // edge; right to left the sides swap. Back on the dragged card itself, the guide stands for no
    // move.
    const isRight = isBefore(dragged, card) !== isRTL();
    guide.css({ left: isRight ? '' : -14, right: isRight ? -14 : '' }).appendTo(card);
    page.refresh(false);
  });
  page.on('dragend.card', CARDS, ({ target, originalEvent }) => {
    const card = dragged;
    if (!card?.is(target)) return;
    dragged = undefined;
    // Read before the guide is detached, as its parent is the only record of the target. It is
    // empty when the guide is on the dragged card or nowhere, and then no card is moved below.
    const neighbour = guide.parent().not(card);
    page.setClass(card, 'is-dragging', false);
    page.setStyle(card, { opacity: null });
    guide.detach();
    if ((originalEvent as DragEvent | undefined)?.dataTransfer?.dropEffect === 'none') return;
    // In A B C, dragging A onto C gives B C A, and dragging C onto A gives C A B.
    neighbour[isBefore(card, neighbour) ? 'after' : 'before'](card);
    tellChange(page, 'reordercard', card);
  });
}

// The pane that slides open under a card's header.
import $ from 'jquery';
import '../../core/animation';
import { takeStep } from '../../core/answers';
import { getAttribute } from '../../core/attributes';
import { focusableElems } from '../../core/elements';
import type { Cards } from './Cards';

const SLIDE = { timing: 300 };

/** Ties the pane to its header, and brings the card at once to the state that its markup names. */
export function buildPane(self: Cards): void {
  const { cardHeader: header, cardContentPane: pane, id } = self;
  // The pane is labelled by the header's id, so the header must have one before the pane's
  // attributes are set.
  if (pane.length && !header.attr('id')) self.setAttr(header.first(), { id: `${id}-header` });
  // An id from the attributes setting has been put on the pane by markParts, which runs earlier,
  // and is not to be overwritten. In a selectable container markParts stops before it reaches the
  // pane, so there the derived id is used.
  const hasOwnId =
    !self.settings.selectable && getAttribute(self, 'id', self.settings.attributes) !== undefined;
  self.setAttr(pane, {
    id: hasOwnId ? undefined : `${id}-content`,
    role: 'region',
    'aria-labelledby': header.attr('id'),
  });
  self.setStyle(pane, { height: null, display: null });
  if (self.expandableCardHeader) self.expander = expanderIn(self, self.expandableCardHeader);
  self.setAttr(self.expander, { 'aria-controls': pane.attr('id') });

  // The events of a pane nested in this one bubble up to here and must not end this slide.
  self.listen(pane, 'animateopencomplete animateclosedcomplete', ({ target, currentTarget }) => {
    if (target === currentTarget) finishSlide(self);
  });
  self.isOpen = self.element.hasClass('is-expanded');
  self.setAttr(self.expander, { 'aria-expanded': self.isOpen });
  // The first state takes the same way as a later click, through open or close, but without a
  // transition.
  pane.addClass('no-transition');
  if (self.isOpen) self.open();
  else self.close();
  pane.removeClass('no-transition');
}

/** The header is the button. One that holds controls cannot be, and gets a button of its own beside them. */
function expanderIn(self: Cards, header: JQuery): JQuery {
  if (!focusableElems(header).length) {
    self.setAttr(header, { role: 'button', tabindex: 0 });
    return header;
  }
  // The title names the button; without title text, the text of the whole header does.
  const title = header.find('.card-title, .widget-title').text().trim() || header.text().trim();
  return self.own(
    $('<button type="button" class="card-expander">').attr('aria-label', title).appendTo(header),
  );
}

/**
 * State, class and attribute change together in the last callback, apart from the question that
 * beforeexpand asks.
 */
export function open(this: Cards): void {
  const { element, cardContentPane: pane } = this;
  takeStep(this, { step: 'open', ask: () => this.ask('beforeexpand', element) }, () => {
    this.isOpen = true;
    element.addClass('is-expanded');
    this.setAttr(this.expander, { 'aria-expanded': true });
    this.ask('expand', element);
    // finishSlide leaves a closed pane with display none, which has to go before the pane can
    // slide.
    pane.css('display', 'block').addClass('is-sliding').animateOpen(SLIDE);
  });
}

/**
 * The class "is-expanded" and the expander's attribute stay until finishSlide, as the pane is
 * still partly visible.
 */
export function close(this: Cards): void {
  takeStep(this, { step: 'close', ask: () => this.ask('beforecollapse', this.element) }, () => {
    this.isOpen = false;
    this.ask('collapse', this.element);
    this.cardContentPane.addClass('is-sliding').animateClosed(SLIDE);
  });
}

function finishSlide(self: Cards): void {
  const { element, cardContentPane: pane } = self;
  pane.removeClass('is-sliding');
  // The wanted state decides, not the kind of event: if the card was closed while it slid open,
  // isOpen is false and the pane is put away.
  if (self.isOpen) {
    self.ask('afterexpand', element);
    return;
  }
  element.removeClass('is-expanded');
  self.setAttr(self.expander, { 'aria-expanded': false });
  pane.css('display', 'none');
  self.ask('aftercollapse', element);
}

/** Ends a slide that is under way, so that the pane is not left half open. */
export function endSlide({ cardContentPane: pane, isOpen }: Cards): void {
  // The direction comes from isOpen, so a pane that was closing ends closed.
  if (pane.isAnimating())
    pane.data('ignore-animation-once', true)[isOpen ? 'animateOpen' : 'animateClosed']();
}

export function bindHeader(self: Cards, header: JQuery): void {
  const toggle = (event: JQuery.TriggeredEvent): void => {
    if (self.isDisabled()) return;
    event.preventDefault();
    self.toggleExpanded();
  };
  self.listen(header, 'click', (event) => {
    // Controls in the header keep their clicks to themselves, except for the expander, which is
    // there to toggle. The search within the header leaves out a link that surrounds the whole
    // card.
    const control = header.find($(event.target).closest('a, button, input, .popupmenu')).not(self.expander);
    if (!control.length) toggle(event);
  });
  self.listen(header, 'keydown', (event) => {
    // Keys count on the header itself. Enter on a button inside it reaches the click handler as a
    // click.
    if (event.target === event.currentTarget && [' ', 'Enter'].includes(event.key ?? '')) toggle(event);
  });
}

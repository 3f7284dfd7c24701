// What somebody enters in the fields of a row, a cell or a detail belongs to its record, whatever draws that anew.
import $ from 'jquery';
import { findComponentsOnElements } from '../page/findComponents';
import type { Control } from './Control';
import { counterpart, fieldsIn, fill, holdsSame } from './fields';
import { fieldInUse, keepingFocus } from './focus';

/** Where a record is drawn: a row, or a part of it. */
export interface Place<R extends object> {
  record: R;
  /** Tells the places of one record apart. */
  part: string | number;
  element: HTMLElement;
  /** It goes with its record whether or not something was entered, as an open detail does. */
  isOpen?: boolean;
}
/** A place in which somebody has been. */
interface Visited<R extends object> extends Place<R> {
  /** The markup by which the record was drawn there. */
  markup: string;
}
/** How a control draws its records. */
export interface Drawing<R extends object> {
  /** The place in which an element lies. */
  placeOf(element: Element): Place<R> | undefined;
  markupOf(place: Place<R>): string;
  /** The element in which a place is drawn at present. */
  find(place: Place<R>): HTMLElement | undefined;
  /** Puts the element of a place back, instead of the one that was drawn for it meanwhile. */
  putBack(place: Place<R>, drawn: HTMLElement): void;
  /** Runs once a place has come back: as it was, or drawn anew. */
  shown?(place: Place<R>, isNew: boolean): void;
  /** Tells that the element of a place goes for good. */
  end?(place: Place<R>): void;
}

/** What a markup draws, out of the page. */
const contentOfMarkup = (innerHTML: string): DocumentFragment =>
  Object.assign(document.createElement('template'), { innerHTML }).content;

/**
 * Keeps what is entered. A place whose record is drawn as before stays as it is, with its controls, the caret and what the
 * page has put there. Where the record has changed, the place is drawn anew, and only the fields in which something was
 * entered take that over: until the record has it too.
 */
export class Entries<R extends object> {
  private visited: Visited<R>[] = [];
  private entered = new WeakSet<Element>();
  /** The fields that were drawn instead of others. */
  private readonly successors = new WeakMap<Element, Element>();
  private isDrawing = false;
  /** The field in which somebody types, until "change" tells of that. */
  private typed: Element | undefined;
  /** The same field after its place was drawn anew: the browser has forgotten that it was typed in. */
  private untold: Element | undefined;

  constructor(
    private readonly host: Element | undefined,
    private readonly drawing: Drawing<R>,
  ) {}

  /** Follows what is entered, until the control's `teardown`. */
  watch(control: Control): void {
    const note = ({ type, target }: { type: string; target: unknown }): void => {
      if (!(target instanceof Element)) return;
      const field = this.successors.get(target) ?? target;
      if (type === 'change' && field === this.typed) this.typed = this.untold = undefined;
      // A control may tell of the value with which it starts.
      if (this.isDrawing || !this.visit(target)) return;
      if (type !== 'focusin') this.entered.add(target);
      if (type === 'input') this.typed = target;
    };
    control.on('focusin input change', note);
    // On their way down too: the page's own handlers may draw anew, or stop the event.
    for (const type of ['input', 'change']) {
      this.host?.addEventListener(type, note, true);
      control.undo(() => this.host?.removeEventListener(type, note, true));
    }
    control.on('focusout', ({ target }) => {
      if (target === this.untold) target.dispatchEvent(new Event('change', { bubbles: true }));
      if (target === this.typed) this.typed = undefined;
    });
    control.listen(control.element.closest('form'), 'reset', (event) => {
      if (!event.isDefaultPrevented()) this.reset();
    });
    control.undo(() => this.carry(() => undefined));
  }
  visit(element: Element): Visited<R> | undefined {
    const known = this.visited.find((place) => place.element.contains(element));
    const place = known ?? this.drawing.placeOf(element);
    if (!place || known) return known;
    const visited = { ...place, markup: this.drawing.markupOf(place) };
    this.visited.push(visited);
    return visited;
  }
  /** Forgets a place whose content makes room for something else. */
  forget(element: Element | undefined): void {
    this.visited = this.visited.filter((place) => place.element !== element);
  }
  /** Takes over an element that the page has moved here from another control, with what was entered in it. */
  adopt(element: Element, former: Entries<R>): void {
    const entered = fieldsIn(element).filter((field) => former.entered.has(field));
    former.forget(element);
    if (entered.length) this.visit(element);
    for (const field of entered) this.entered.add(field);
  }
  /** Opens or closes the place in which an element lies. */
  setOpen(element: Element, isOpen: boolean): void {
    const place = this.visit(element);
    if (place) place.isOpen = isOpen;
  }
  closeAll(): void {
    for (const place of this.visited) place.isOpen = false;
  }
  /** The record in whose place somebody is. */
  get recordInUse(): R | undefined {
    return this.visited.find(({ element }) => element.contains(document.activeElement))?.record;
  }

  /** Hands the places on to new records. Those without one end, unless somebody has given them another home. */
  carry(heirOf: (record: R) => R | undefined): void {
    this.visited = this.visited.filter((place) => {
      const heir = heirOf(place.record);
      if (heir) place.record = heir;
      else if (!place.element.parentNode) this.end(place);
      return heir;
    });
  }

  /** Draws some places anew, or all of them, around what was entered there. */
  around(draw: () => void, isGoing: (element: HTMLElement) => boolean = () => true): void {
    const goes = (place: Visited<R>): boolean => this.isDrawn(place) && isGoing(place.element);
    this.visited = this.visited.filter((place) => !goes(place) || this.isInUse(place));
    const going = this.visited.filter(goes);
    const typed = going.some(({ element }) => element.contains(this.typed ?? null)) ? this.typed : undefined;
    const exchange = (): void => {
      for (const { element } of going) element.remove();
      this.quietly(draw);
      for (const place of this.visited) if (!this.isDrawn(place)) this.bringBack(place);
      if (typed) this.typed = this.untold = this.successors.get(typed) ?? typed;
    };
    if (this.visited.length) keepingFocus(exchange, (field) => this.successors.get(field));
    else exchange();
  }

  /** Starts the controls in what was drawn. They may tell of their first values, and move the field with the focus. */
  start(run: () => void): void {
    keepingFocus(() => this.quietly(run));
  }
  /** Runs what raises events without anybody entering something. */
  private quietly(run: () => void): void {
    this.isDrawing = true;
    try {
      run();
    } finally {
      this.isDrawing = false;
    }
  }

  private isDrawn({ element }: Place<R>): boolean {
    return this.host?.contains(element) ?? false;
  }
  private isInUse({ element, isOpen }: Visited<R>): boolean {
    const isEntered = (field: Element): boolean => this.entered.has(field);
    return isOpen || element.contains(fieldInUse() ?? null) || fieldsIn(element).some(isEntered);
  }

  /** Ends the entries that the record of a place has by now. A place that is not drawn meanwhile would never learn of it. */
  private settle(place: Visited<R>): void {
    const now = contentOfMarkup(this.drawing.markupOf(place));
    for (const field of fieldsIn(place.element)) {
      const heir = counterpart(field, place.element, now);
      if (!heir || !holdsSame(field, heir) || !this.entered.delete(field)) continue;
      // The record may change once more, even back to what it was.
      place.markup = '';
    }
  }
  /** Brings a place back to where its record is drawn by now, if it is. */
  private bringBack(place: Visited<R>): void {
    const drawn = this.drawing.find(place);
    if (!drawn) {
      this.settle(place);
      return;
    }
    const { markup } = place;
    place.markup = this.drawing.markupOf(place);
    const isNew = place.markup !== markup && this.handOver(place.element, drawn, markup);
    if (isNew) {
      this.end(place);
      place.element = drawn;
    } else this.drawing.putBack(place, drawn);
    this.drawing.shown?.(place, isNew);
  }
  /**
   * Gives what was entered in a place to the fields of its new drawing. False where something was entered in a field that the
   * page itself has added, and that is in no drawing.
   */
  private handOver(old: Element, drawn: Element, markup: string): boolean {
    const before = contentOfMarkup(markup);
    const fields = fieldsIn(old).map((field) => ({
      field,
      isEntered: this.entered.has(field),
      first: counterpart(field, old, before),
      heir: counterpart(field, old, drawn),
    }));
    if (fields.some(({ isEntered, first, heir }) => isEntered && !first && !heir)) {
      // The place stays, but what nobody has entered in it is the record's.
      for (const { field, isEntered, first, heir } of fields)
        if (!isEntered && first && heir && !holdsSame(first, heir)) fill(field, heir);
      return false;
    }
    for (const { field, isEntered, first, heir } of fields) {
      if (!heir) continue;
      this.successors.set(field, heir);
      // Who is still typing may have typed the first value anew.
      const isFirst = field !== this.typed && first && holdsSame(field, first);
      const isSaved = holdsSame(field, heir);
      // "1." is 1 already, but whoever is typing goes on from there.
      if (isEntered && !isFirst && !isSaved) this.entered.add(heir);
      else if (!isSaved || field !== this.typed) continue;
      fill(heir, field);
    }
    return true;
  }
  private end(place: Place<R>): void {
    this.drawing.end?.(place);
    findComponentsOnElements(place.element.querySelectorAll('*'), 'destroy', [], true);
    $(place.element).remove();
  }
  /** Resets what is not drawn at present, as the browser does with the rest of the form. */
  private reset(): void {
    this.entered = new WeakSet();
    for (const place of this.visited) {
      if (this.isDrawn(place)) continue;
      const form = document.createElement('form');
      form.append(place.element);
      form.reset();
      place.element.remove();
    }
  }
}

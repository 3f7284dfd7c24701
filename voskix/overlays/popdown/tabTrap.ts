// What Tab does at the panel's first and last field.
import $ from 'jquery';
import { focusableElems } from '../../core/elements';
import type { Popdown } from './Popdown';

/** The key, the control, and the end of the panel that was reached. */
export interface TabAtEnd {
  e: JQuery.KeyDownEvent;
  self: Popdown;
  first?: JQuery;
  last?: JQuery;
}
type Field = JQuery | HTMLElement | string;
type Callback = (reached: TabAtEnd) => void;
/** True closes the panel at its ends. A function decides itself, and a record can also name the ends. */
export type FirstLastTab = boolean | Callback | { first?: Field; last?: Field; callback?: Callback };

/** Closes the panel, and goes on from its trigger: back to it, or forward to what follows it. */
export function closeAndContinue({ self, last }: TabAtEnd): void {
  self.close();
  const [trigger] = self.trigger;
  const all = focusableElems(document.body).filter(
    (each) => $(each).is(':visible') && !self.popdown.has(each).length,
  );
  ((last && trigger && all[all.indexOf(trigger) + 1]) || trigger)?.focus();
}

export function setFirstLastTab(this: Popdown): void {
  const { popdown } = this;
  const setting = this.settings.firstLastTab;
  if (!setting) return;
  const given =
    typeof setting === 'object' ? setting : { callback: setting === true ? this.closeAndContinue : setting };
  const { callback } = given;
  if (typeof callback !== 'function') return;

  const fields = popdown
    .find('input, select, textarea, [tabindex]')
    .not(':disabled, [hidden], [tabindex^="-"]');
  const end = (named: Field | undefined, otherwise: JQuery): JQuery => {
    const found = named ? popdown.find(named as string) : $();
    return found.length ? found : otherwise;
  };
  const [first, last] = [end(given.first, fields.first()), end(given.last, fields.last())];
  this.focusableElem = { first, last };
  this.off('.trap');
  const trap = (field: JQuery, isBackward: boolean): void =>
    this.listen(field, 'keydown.trap', (e) => {
      if (e.key !== 'Tab' || !!e.shiftKey !== isBackward) return;
      e.preventDefault();
      callback({ e, self: this, ...(isBackward ? { first } : { last }) });
    });
  trap(first, true);
  trap(last, false);
}

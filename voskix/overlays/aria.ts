// The ARIA attributes that several overlays write on their triggers.
import type { Control } from '../core/Control';

const EXPANDABLE = [
  'button:not([role])',
  'a[href]:not([role])',
  ...['button', 'combobox', 'gridcell', 'link', 'menuitem', 'tab'].map((role) => `[role="${role}"]`),
].join();

/** Says whether a trigger's popup is open, where its role allows that. An attribute that the page wrote stays its own. */
export function setExpanded(owner: Control, trigger: JQuery, isExpanded: boolean): void {
  const able = trigger.filter(EXPANDABLE);
  if (able.is('[aria-expanded]')) able.attr('aria-expanded', String(isExpanded));
  else owner.setAttr(able, { 'aria-expanded': isExpanded });
}

/** Adds one id to "aria-describedby" or takes it out, and leaves the other ids. */
export function setDescribedBy(target: JQuery, id: string, isOn: boolean): void {
  for (const element of target) {
    const others = (element.getAttribute('aria-describedby')?.match(/\S+/g) ?? []).filter(
      (each) => each !== id,
    );
    const ids = isOn ? [...others, id] : others;
    if (ids.length) element.setAttribute('aria-describedby', ids.join(' '));
    else element.removeAttribute('aria-describedby');
  }
}

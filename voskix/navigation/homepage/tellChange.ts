import type { Homepage } from './Homepage';

/** Packs the page anew after an edit, and then tells the card and the page, so that they see the new layout. */
export function tellChange(
  page: Homepage,
  type: string,
  card: JQuery,
  listeners = [card, page.element],
): void {
  page.refresh(false);
  page.after(0, () => {
    for (const each of listeners) each.triggerHandler(type, [card, page.state]);
  });
}

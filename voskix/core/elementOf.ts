/** A page element; a collection stands for its first one. */
export type Target = JQuery | Element | null | undefined;

/** The plain element, whichever way it was given. */
export function elementOf(target: unknown): HTMLElement | undefined {
  const first = (target as JQuery | null | undefined)?.jquery ? (target as JQuery)[0] : target;
  return isValidElement(first) ? first : undefined;
}
// Icons and what is in them count too: callers want classes, places and attributes, which both kinds have.
export const isValidElement = (value: unknown): value is HTMLElement =>
  value instanceof HTMLElement || value instanceof SVGElement;

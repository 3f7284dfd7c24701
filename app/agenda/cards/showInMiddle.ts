/** Brings a card to the middle of the screen, or so near to it that no card or heading is cut off at the top. */
export function showInMiddle(card: HTMLElement): void {
  card.scrollIntoView({ block: 'center' });
  const list = card.closest('.agenda');
  const [first, ...others] = list?.querySelectorAll('[data-group], [data-key]:not(:first-child)') ?? [];
  if (!first) return;
  const coveredHeight = Number.parseFloat(getComputedStyle(first).scrollMarginTop); // by the header and the strip
  const offsetOf = (each: Element): number => each.getBoundingClientRect().top - coveredHeight;
  let nearest = offsetOf(first);
  if (nearest > 0) return; // what stands above the list is in sight
  for (const offset of others.map(offsetOf)) if (Math.abs(offset) < Math.abs(nearest)) nearest = offset;
  document.documentElement.scrollTop += nearest;
}

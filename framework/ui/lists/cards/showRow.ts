/** Scrolls to a row. Those around it have their real height only once they are in view, and have pushed it away by then. */
export function showRow(row: Element): void {
  const show = (): void => row.scrollIntoView({ block: 'center' });
  show();
  requestAnimationFrame(() => setTimeout(show));
}

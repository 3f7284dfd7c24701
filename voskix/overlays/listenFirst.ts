import type { Control } from '../core/Control';
import { handlersOf } from '../core/handlers';
import { isComposing } from '../core/typedCharacter';

/**
 * Binds a key handler on the document that runs before those bound already. What opened last so hears Escape first,
 * and can keep it from the dialog that it stands in. A key that ends a composition is none for the page.
 */
export function listenFirst(
  owner: Control,
  event: `keydown.${string}`,
  handler: (event: JQuery.KeyDownEvent) => unknown,
): void {
  owner.listen(document, event as 'keydown', (key) => (isComposing(key) ? undefined : handler(key)));
  const handlers = handlersOf(document)?.keydown;
  const last = handlers?.pop();
  if (last) handlers?.splice(handlers.delegateCount, 0, last);
}

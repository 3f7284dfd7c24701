import type { Control } from '../core/Control';
import { findComponentsOnElements } from '../page/findComponents';
import { Initialize } from '../page/Initialize';

const controlsIn = (content: JQuery) =>
  findComponentsOnElements(content.find('*').addBack(), 'destroy').map(({ control }) => control);

/** Starts the controls that stand in an overlay's content. Those that are new end with the overlay. */
export function startContent(owner: Control, content: JQuery): void {
  const earlier = new Set(controlsIn(content));
  if (content.length) new Initialize(content);
  for (const each of new Set(controlsIn(content)))
    if (!earlier.has(each)) owner.own(each as { destroy(): void });
}

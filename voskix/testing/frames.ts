import { renderLoop } from '../page/renderLoop';

/** Counts frames of the render loop by hand. From the first call on, the page's own frames count no longer. */
export function runFrames(count: number): void {
  renderLoop.stop();
  for (let frame = 0; frame < count; frame++)
    for (const item of [...renderLoop.items])
      if (item.doRemoveOnNextTick) renderLoop.remove(item);
      else item.tick({ last: 0, delta: 0, now: 0 });
}

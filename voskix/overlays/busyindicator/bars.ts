// The five bars, and their wave where the page has no style animations.
import type { BusyIndicator } from './BusyIndicator';

const BARS = ['one', 'two', 'three', 'four', 'five'];
/** The counts at which the wave moves on by one bar. A bar is half, full and half again for one step each. */
const STEPS = [1, 13, 26, 39, 51, 64, 77, 90];
const HEIGHTS = ['half', 'full', 'half'];
const CYCLE = 103;
const TICK_MS = 10;

export const barsMarkup = (): string => BARS.map((name) => `<div class="bar ${name}"></div>`).join('');

export function animateWithJS(this: BusyIndicator): void {
  const { loader } = this;
  const tick = (count: number): void => {
    if (!this.isAnimating || this.loader !== loader) return;
    const step = STEPS.indexOf(count);
    if (step >= 0)
      for (const [place, name] of BARS.entries())
        loader
          ?.children(`.${name}`)
          .removeClass('half full')
          .addClass(HEIGHTS[step - place] ?? '');
    this.after(TICK_MS, () => tick((count + 1) % CYCLE));
  };
  tick(0);
}

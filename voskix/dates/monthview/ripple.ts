import { playRipple } from '../../motion/ripple';
import { legendTint } from '../legend';

/** Plays a ripple on a day or a link. A day of the legend ripples in its own colour. */
export function setRipple(target: JQuery | HTMLElement, event?: JQuery.TriggeredEvent): void {
  playRipple(target, event, (hex) => legendTint(hex, true));
}

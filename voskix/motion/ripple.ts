import $ from 'jquery';
import { colorUtils } from '../core/colors';
import './ripple.css';

/** The inline style of each element from before its running ripple. */
const savedStyles = new WeakMap<HTMLElement, string | null>();

function colourDeclarations(hex: string | undefined, tint: (hex: string) => string): string {
  if (!hex) return '';
  const shade = colorUtils.getLuminousColorShade(
    hex,
    colorUtils.getContrastColor(hex) === 'white' ? '0.3' : '-0.3',
  );
  return `--ripple-background: ${shade}; background-color: ${tint(hex)}; `;
}

/** Plays a ripple from the place of a tap, or from the middle for a key. The style sheet draws it. */
export function playRipple(
  target: JQuery | HTMLElement,
  event?: JQuery.TriggeredEvent,
  tint = (hex: string): string => colorUtils.hexToRgba(hex, 0.7),
): void {
  const [element] = $(target).filter('.is-ripple');
  if (!element) return;
  const box = element.getBoundingClientRect();
  const point = event?.touches?.[0] ?? event;
  const x = point?.clientX ? point.clientX - box.left : box.width / 2;
  const y = point?.clientY ? point.clientY - box.top : box.height / 2;
  const colours = colourDeclarations(
    element.dataset.hex ?? $(element).children('[data-hex]').attr('data-hex'),
    tint,
  );

  if (!savedStyles.has(element)) {
    savedStyles.set(element, element.getAttribute('style'));
    // Bound on the control's own markup, with which it goes.
    $(element).on('transitionend.monthview-ripple', ({ originalEvent }) => {
      if ((originalEvent as TransitionEvent | undefined)?.propertyName !== 'transform') return;
      const saved = savedStyles.get(element);
      element.style.cssText = saved ?? '';
      if (!saved) element.removeAttribute('style');
      savedStyles.delete(element);
      $(element).off('transitionend.monthview-ripple');
    });
  }
  element.style.cssText = `${colours}--s: 0; --o: 1`;
  element.getBoundingClientRect(); // a layout between the two styles starts the transition
  element.style.cssText = `${colours}--t: 1; --o: 0; --d: ${2 * Math.hypot(box.width, box.height)}; --x:${x}; --y:${y};`;
}

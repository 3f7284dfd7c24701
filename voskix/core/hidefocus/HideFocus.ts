import $ from 'jquery';
import { Control, control } from '../Control';

/** Shows the focus ring of an element only when the focus came by keyboard: without it, "hide-focus" is set. */
@control('hideFocus', {}, { key: 'hidefocus' })
export class HideFocus extends Control {
  private isPressed = false;

  override build(): void {
    this.setClass(this.element, 'hide-focus');
  }

  override handleEvents(): void {
    const [host] = this.element;
    const label = $((host as HTMLInputElement | undefined)?.labels ?? []);
    const pressed = this.element.hasClass('accordion-header')
      ? this.element.find('a')
      : this.element.add(label);

    for (const target of pressed)
      this.listen(target, 'mousedown touchstart', (event) => {
        // A press on the focused element brings no "focusin", unless its label takes the focus away first.
        this.isPressed = label.is(target) || !target.contains(document.activeElement);
        this.hide(event);
      });
    this.on('focusin', (event) => {
      if (!this.isPressed) {
        this.element.removeClass('hide-focus');
        this.ask('hidefocusremove', event);
      }
      this.isPressed = false;
    });
    this.on('focusout', (event) => this.hide(event));
  }

  private hide(event: unknown): void {
    this.element.addClass('hide-focus');
    this.ask('hidefocusadd', event);
  }
}

/** Whether an element and all its ancestors are shown. */
function isShown(element: Element): boolean {
  for (let each: Element | null = element; each; each = each.parentElement)
    if (getComputedStyle(each).display === 'none') return false;
  return getComputedStyle(element).visibility === 'visible';
}

function isFocusable(element: HTMLElement): boolean {
  const name = element.localName;
  if (name === 'area') {
    const map = element.closest('map[name]')?.getAttribute('name');
    const image = map && document.querySelector(`img[usemap="#${CSS.escape(map)}"]`);
    return !!image && element.hasAttribute('href') && isShown(image);
  }
  if (!isShown(element)) return false;
  if (/^(?:input|select|textarea|button|object)$/.test(name)) return !element.matches(':disabled');
  return name === 'a' || /^-?\d+$/.test(element.getAttribute('tabindex') ?? '');
}
$.extend($.expr.pseudos, { focusable: isFocusable });

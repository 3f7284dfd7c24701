/*
 * Keeps classes on the cells of a form in step with the inputs inside them. Focus travels by
 * delegated focus events on the form, while the disabled and read-only states are read once at
 * build and then followed by a mutation observer. The observer watches the inputs collected at
 * build, so an input added later shows its focus but not its state.
 */
import $ from 'jquery';
import { Control, control } from '../../core/Control';
import './FormCompact.css';

export type FormCompactSettings = Record<never, never>;
export const FORMCOMPACT_DEFAULTS: FormCompactSettings = {};
export const FOCUSED_CSS_CLASS = 'is-focused';

const STATES = ['disabled', 'readonly'];
type FocusChange = { readonly target: EventTarget | null };

/**
 * Gives null when the target is no element or stands outside a column, and the callers then do
 * nothing.
 */
const columnOf = ({ target }: FocusChange): Element | null =>
  target instanceof Element ? target.closest('.column, .columns') : null;

/** A dense form whose cells show the state of their inputs: focused, disabled, read-only. */
@control('formcompact', FORMCOMPACT_DEFAULTS, {
  selector: '.form-compact-container',
  bare: 'Element used for `FormCompact` component must be an instance of HTMLElement',
})
export class FormCompact extends Control<FormCompactSettings, HTMLElement> {
  form?: HTMLFormElement;
  inputs?: HTMLInputElement[];
  inputsObserver?: MutationObserver;

  override build(): void {
    this.form = this.element.querySelector('form') ?? undefined;
    this.inputs = [...this.element.querySelectorAll('input')];
    // As fields, the cells show their messages and the signs of their pickers in place.
    const labels = $(this.element).find('label:not(.check)');
    // Matches a column that is the label's direct parent; a label nested deeper marks nothing.
    this.setClass(labels.parent('.column, .columns'), 'field');
    this.renderProps();
    this.undo(() => {
      this.form = this.inputs = this.inputsObserver = undefined;
    });
  }
  /**
   * A textarea takes part in the focus handling, but its states are not mirrored, since the inputs
   * are gathered by the "input" selector alone.
   */
  override handleEvents(): void {
    if (this.form) {
      this.listen(this.form, 'focusin', 'input, textarea', (event) => this.handleFocusIn(event));
      this.listen(this.form, 'focusout', 'input, textarea', (event) => this.handleFocusOut(event));
    }
    this.inputsObserver = this.own(
      new MutationObserver((changes) => {
        for (const { attributeName, target } of changes) this.setState(attributeName, target);
      }),
    );
    for (const input of this.inputs ?? []) this.inputsObserver.observe(input, { attributeFilter: STATES });
  }

  renderProps(): void {
    for (const input of this.inputs ?? []) for (const name of STATES) this.setState(name, input);
  }
  handleFocusIn(event: FocusChange): void {
    columnOf(event)?.classList.add(FOCUSED_CSS_CLASS);
  }
  handleFocusOut(event: FocusChange): void {
    columnOf(event)?.classList.remove(FOCUSED_CSS_CLASS);
  }
  /** Mirrors a state of an input as a class of its parent: "disabled" as "is-disabled". The class outlives the control. */
  setState(name: unknown, input: unknown): void {
    // The name of a mutation record may be null and its target is a plain Node, hence the wide
    // parameter types and this check.
    if (typeof name !== 'string' || !(input instanceof HTMLElement)) return;
    if (input.matches('[type="checkbox"], [type="radio"]')) return;
    // The attribute is "readonly" but the DOM property is "readOnly". Reading the property gives a
    // boolean, whatever text the attribute holds.
    const isOn = Reflect.get(input, name === 'readonly' ? 'readOnly' : name) === true;
    input.parentElement?.classList.toggle(`is-${name.toLowerCase()}`, isOn);
  }
}

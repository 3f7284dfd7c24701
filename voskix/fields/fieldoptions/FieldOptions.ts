import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import '../../overlays/popupmenu/PopupMenu';
import './FieldOptions.css';

/** The wait for the button's menu, which the page may start after this control. */
const MENU_WAIT_MS = 100;

/** Ties the actions button that stands in a field to that field. The button always shows: a finger cannot hover. */
@control('fieldoptions', {}, { selector: '.field-options:not(.fileupload[type="text"])' })
export class FieldOptions extends Control {
  field = $();
  fieldParent = $();
  label = $();
  /** The actions button. */
  trigger = $();
  readonly isFirefox = Environment.browser.isFirefox();
  readonly isSafari = Environment.browser.isSafari();

  /** The element that takes the field's clicks and keys. It is looked up at each use, since other controls draw it. */
  get targetElem(): JQuery {
    const { element } = this;
    const classes = element.attr('class') ?? '';
    if (/dropdown|multiselect/.test(classes)) return controlOf(element, 'dropdown')?.pseudoElem ?? element;
    return classes.includes('fileupload') ? this.field.find('input.fileupload[type="text"]') : element;
  }
  get popupmenuApi(): VoskControls['popupmenu'] | undefined {
    return controlOf(this.trigger, 'popupmenu');
  }

  override get isInUse(): boolean {
    return this.field.is('.is-active') || this.trigger.is('.is-open');
  }

  override build(): void {
    this.setElements();
  }
  setElements(): this {
    this.field = this.element.closest('.field, .radio-group');
    this.fieldParent = this.element.closest('.field').parent();
    this.label = this.field.find('label');
    this.trigger = this.field.find('.btn-actions');
    this.setClass(this.field, 'is-fieldoptions');
    if (this.isFirefox) {
      // Only what can be edited keeps the focus after a click there.
      this.setAttr(this.trigger, { contenteditable: true });
      this.listen(this.trigger, 'keydown', (event) => event.key === 'Tab');
    }
    this.after(MENU_WAIT_MS, () => {
      const menu = this.popupmenuApi ?? this.childControl(this.trigger, 'popupmenu');
      menu?.merge({ returnFocus: false, offset: { y: 10 } });
    });
    return this;
  }

  override handleEvents(): void {
    const { field, trigger } = this;
    this.listen(field, 'mouseover mouseout', ({ type }) =>
      this.setClass(field, 'is-hover', type === 'mouseover'),
    );
    this.listen(field, 'focusin focusout', ({ type }) =>
      this.setClass(field, 'is-active', type === 'focusin'),
    );
    // The menu is about the field, so work goes on there. An action that has moved the focus keeps it.
    this.listen(trigger, 'close', () => {
      const focused = $(document.activeElement ?? []);
      if (focused.is('body') || focused.closest(trigger.add(this.popupmenuApi?.menu ?? [])).length)
        this.targetElem[0]?.focus();
    });
  }
  unbind(): this {
    return this.teardown();
  }
}

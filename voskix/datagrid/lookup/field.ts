// The input of a lookup, with its wrapper and its button.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { labelsById } from '../../core/labelsOf';
import '../../fields/fieldoptions/FieldOptions';
import '../../fields/searchfield/SearchField';
import { translate } from '../../locale/translate';
import '../../masks/maskinput/MaskInput';
import '../../overlays/tooltip/Tooltip';
import { classes } from '../formatters/markup';
import type { Lookup } from './Lookup';
import { LOOKUP_DEFAULTS } from './settings';

/**
 * Dresses an input of the page as a lookup, with a wrapper, a trigger button, texts for screen
 * readers and, where asked for, a mask, a clear button or field options. buildField sets the
 * order: the wrapper comes first, as later steps put classes on it and look at what follows it,
 * then the trigger, whose state and attributes are set after that. An input directly inside a
 * label keeps its place, and the label serves as wrapper. The functions at the end bring state,
 * width and tooltip up to date on a field that stands.
 */
function buildWrapper(lookup: Lookup): void {
  const { element } = lookup;
  const names = classes(
    'lookup-wrapper',
    ['xs', 'sm', 'lg'].find((size) => element.hasClass(`input-${size}`)),
    element.hasClass('has-actions') && 'has-actions-wrapper',
  );
  lookup.inlineLabel = element.closest('label');
  lookup.inlineLabelText = lookup.inlineLabel.find('.label-text');
  // `closest` finds a label at any height, but only one that is the direct parent takes the
  // wrapper's place.
  lookup.isInlineLabel = element.parent().is('label');
  if (lookup.isInlineLabel) {
    lookup.wrapper = lookup.inlineLabel;
    lookup.setClass(lookup.wrapper, names);
    return;
  }
  const actions = element.hasClass('field-options') ? element.closest('.field').find('.btn-actions') : $();
  const parts = element.add(element.next('button.trigger')).add(actions).add(actions.next('.popupmenu'));
  // Moving an element in the page takes the focus from it, so it is noted here and given back
  // after the move.
  const hadFocus = element.is(':focus');
  const wrapper = $('<span>').addClass(names).insertBefore(element).append(parts);
  if (hadFocus) element[0]?.focus();
  lookup.wrapper = wrapper;
  // `before` returns the wrapper, by then empty, so `remove` takes away the span and not the
  // input.
  lookup.undo(() => wrapper.before(wrapper.contents()).remove());
}

function buildTrigger(lookup: Lookup): void {
  const { element, settings } = lookup;
  const { icon } = settings;
  // Only the default icon is turned for right-to-left pages; any other is marked as custom and
  // drawn as it is.
  const look = icon === LOOKUP_DEFAULTS.icon ? classes(isRTL() && 'icon-rtl-rotate') : 'has-custom-icon';
  lookup.icon = element.next('button.trigger');
  if (!lookup.icon.length)
    lookup.icon = lookup.own(
      $('<button type="button" class="btn-icon trigger"><span class="audible"></span></button>')
        .append(createIcon({ icon, classes: look }))
        .insertAfter(element),
    );
  if (element.hasClass('hidden')) lookup.setClass(lookup.icon, 'hidden');
  lookup.makeTabbable(element.attr('tabindex') !== '-1' && settings.tabbable);
}

function makeClearable(lookup: Lookup): void {
  const { element } = lookup;
  // The search field leaves its wrapper behind.
  lookup.undo(() => element.unwrap('.searchfield-wrapper'));
  const { attributes } = lookup.settings;
  lookup.childControl(element, 'searchfield', { clearable: true, attributes, tabbable: false });
  // The settings are read when the event comes, so a `clear` that was set later is the one that
  // runs.
  lookup.on('cleared', (event) => lookup.settings.clear?.(event, lookup, lookup.settings.clearArguments));
}

export function buildField(lookup: Lookup): void {
  const { element, settings } = lookup;
  buildWrapper(lookup);
  buildTrigger(lookup);
  lookup.setClass(element, 'lookup');
  if (settings.autoWidth) lookup.applyAutoWidth();
  // Only null and undefined are filled in. A 0 stays, and applyMinWidth takes it as no minimum at
  // all.
  settings.minWidth ??= settings.options?.paging ? 482 : 400;
  if (element.is('[data-mask]')) lookup.childControl(element, 'mask');
  if (lookup.isDisabled()) lookup.disable();
  if (!settings.editable) {
    lookup.setAttr(element, { readonly: true });
    lookup.setClass(element, 'is-not-editable');
  }
  if (settings.clearable) makeClearable(lookup);
  if (lookup.wrapper.next().is('.btn-actions')) {
    // An earlier control on this input is ended first, so that it does not end up with two.
    controlOf(element, 'fieldoptions')?.destroy();
    lookup.childControl(element, 'fieldoptions');
  }
  lookup.addAria();
  if (!element.is('[autocomplete]')) lookup.setAttr(element, { autocomplete: 'off' });
  // An id among the attributes must not part the input from its label.
  lookup.mark(element, 'input');
  // `label` was set by addAria just before. For an inline label it holds the `.label-text` parts,
  // and the filter keeps `for` off those that are not labels themselves.
  lookup.setAttr(lookup.label.filter('label'), { for: element.attr('id') });
  lookup.mark(lookup.icon, 'trigger');
}

export function addAria(this: Lookup): void {
  this.label = this.isInlineLabel ? this.inlineLabelText : labelsById(this.element);
  for (const label of this.label) {
    // A hint that is already there gets its text again, so a second call adds no second span.
    const present = $(label).children('.audible');
    const hint = present.length ? present : this.own($('<span class="audible">').appendTo(label));
    hint.text(`${translate('Lookup')}. ${translate('PressDown')}`);
  }
  this.setAttr(this.icon, { 'aria-haspopup': 'dialog' });
  this.icon.children('.audible').text(translate('LookupTriggerButton'));
}

export function setDisabled(lookup: Lookup, isDisabled: boolean): void {
  lookup.element.prop('disabled', isDisabled);
  // drawState asks `isDisabled()` anew instead of taking the argument, so the property is set
  // before it.
  drawState(lookup);
}
export function drawState(lookup: Lookup): void {
  const isDisabled = lookup.isDisabled();
  lookup.icon.prop('disabled', isDisabled);
  lookup.setClass(lookup.element.closest('.field'), 'is-disabled', isDisabled);
}

export function applyAutoWidth(this: Lookup): void {
  const { text } = this;
  // Capitals are wider and get one more place: "ABC" gives a size of 5, "abc" 4 and "123" 4. Empty
  // text counts as the number 0 and gives 1, so the size is never 0, which HTML does not allow.
  const isCapitals = text === text.toUpperCase() && Number.isNaN(Number(text));
  this.setAttr(this.element, { size: text.length + (isCapitals ? 2 : 1) });
  this.setClass(this.wrapper, 'has-auto-width', this.settings.autoWidth);
}

/** Gives a value that is too long for the input a tooltip. */
export function setTooltip(this: Lookup): void {
  this.after(100, () => {
    // Text that is cut off makes scrollWidth the larger, say 240 against 180. A missing or
    // undisplayed input gives 0 for both, and so loses its tooltip.
    const { scrollWidth = 0, clientWidth = 0 } = this.element[0] ?? {};
    if (scrollWidth > clientWidth)
      this.childControl(this.element, 'tooltip', { content: `<p>${escapeHTML(this.text)}</p>` });
    else controlOf(this.element, 'tooltip')?.destroy();
  });
}

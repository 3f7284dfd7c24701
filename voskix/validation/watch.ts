// When a field is validated. The handlers are bound as ".watch": a field has those of its last validator only.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { Environment } from '../core/Environment';
import { focusableElems } from '../core/elements';
import { isJustReset, isSentAgain } from './afterReset';
import { extractEvents } from './eventNames';
import { controlling, getField, isLocked, radioGroupOf, repeatedPassword } from './fields';
import { setErrorIconOpacity } from './messages/icons';
import { tooltipOf } from './messages/tooltips';
import { decidingFields, isAwaited } from './primaryButton';
import type { Validator } from './Validator';
import { getTypes, markerOf } from './validate';
import { whenJudged } from './whenJudged';

const DELAY_MS = 300;
/** How long a new start of a large page may take. What waits from before that is forgotten. */
const LONGEST_START_MS = 5000;
const DEFAULT_EVENTS = 'blur change keyup';

/** Where the last key was pressed. */
let pressedIn: EventTarget | null;
window.addEventListener('keydown', ({ target }) => (pressedIn = target), true);

/** Validates a moment after an event, once for a burst of them. */
function validateSoon(validator: Validator, field: JQuery, type: string): void {
  const marker = markerOf({ type });
  const mayWait = !field.is('.lookup') && !field.closest('.modal').is(':visible');
  if (mayWait && field.data(marker)) return;
  field.data(marker, { type, since: Date.now() });
  validator.after(DELAY_MS, () => {
    if (!field.data(marker)) return; // the form has been reset, or the field checked already
    const isBehindDialog =
      field.closest('.modal-engaged').length && !field.closest('.modal-body, .popover').length;
    if (isBehindDialog) field.removeData(marker);
    else validator.validate(field, true, { type });
  });
}

function watchText(validator: Validator, field: JQuery): void {
  const named = extractEvents(field.attr('data-validation-events') || DEFAULT_EVENTS).match(/\S+/g) ?? [];
  // What is dictated or pasted comes without a key.
  const events = named.some((name) => /^keyup\b/.test(name)) ? [...named, 'input'] : [...named];
  const types = events.map((name) => name.split('.')[0]);
  // What a validator that was started again has still had to check, the new one checks.
  for (const type of new Set(types)) {
    const waiting = field.data(markerOf({ type })) as { since: number } | undefined;
    field.removeData(markerOf({ type }));
    if (type && waiting && Date.now() - waiting.since < LONGEST_START_MS)
      validateSoon(validator, field, type);
  }

  if (types.includes('enter'))
    validator.listen(field, 'keypress.enter.watch', (event) => {
      if (event.key === 'Enter') validator.validate(field, true, event);
    });
  // A date that is typed over the one that the page has just written is judged once it is whole.
  validator.listen(field, 'input.watch', ({ originalEvent }) => {
    if (originalEvent?.isTrusted) field.removeData(markerOf({ type: 'change' }));
  });
  validator.listen(field, events.map((name) => `${name}.watch`).join(' '), ({ type, key, target }) => {
    // It may have been pressed in the field before.
    if (type === 'keyup' && (key === 'Tab' || (key === 'Enter' && target !== pressedIn))) return;
    if (type === 'keyup') setErrorIconOpacity(field);
    if ((type === 'keyup' || type === 'blur') && isJustReset(field)) return;
    const asked = type === 'input' ? 'keyup' : type;
    if (type === 'change' || type === 'input' || !isLocked(field)) validateSoon(validator, field, asked);
  });
}

function watchSelect(validator: Validator, select: JQuery): void {
  const isSearching = (): boolean => !!controlOf(select, 'dropdown')?.searchInput?.is(':focus');
  validator.listen(select, 'change.watch', (event) => {
    validator.validate(select, true, event);
    // A page may fill the field first, and lock it then.
    validator.after(0, () => void (isLocked(select) && validator.validate(select, true, event)));
  });
  validator.listen(select, 'listopened.watch', () => {
    if (isSearching()) controlOf(select, 'tooltip')?.hide();
    controlOf($('#validation-tooltip'), 'tooltip')?.hide();
  });
  validator.listen(select, 'listclosed.watch', () => {
    // No key leaves the field on a touch device, so it is left by script.
    if (Environment.features.touch) {
      getField(select)[0]?.focus();
      validator.after(100, () => getField(select)[0]?.blur());
    }
    if (!isSearching()) (tooltipOf(select, 'error') ?? controlOf(select, 'tooltip'))?.show();
  });
  const display = getField(select).not(select).off('.validate.watch');
  validator.listen(display, 'blur.watch', (event) => {
    if (!isJustReset(select)) validator.validate(select, true, event);
  });
}

/** The validators of each field. One that ends gives the field back to the one before. */
const validatorsOf = new WeakMap<Element, Set<Validator>>();

export function watch(validator: Validator, field: JQuery): void {
  for (const each of field) {
    const all = validatorsOf.get(each) ?? new Set();
    validatorsOf.set(each, all.add(validator));
    validator.undo(() => {
      all.delete(validator);
      const last = [...all].at(-1);
      if (last) bind(last, field);
    });
  }
  bind(validator, field);
  if (getTypes(field).includes('passwordConfirm'))
    validator.listen(repeatedPassword(field), 'input.confirm change.confirm', () => {
      // A repetition that is still to come is no mistake yet.
      if (field.val()) validateSoon(validator, field, 'change');
    });
}

function bind(validator: Validator, field: JQuery): void {
  field.off('.validate.watch');
  if (field.is('select')) watchSelect(validator, field);
  else if (!field.is(':file')) watchText(validator, field);
  if (!field.is(':checkbox, :radio')) return;
  // Any button of a radio group answers the group's rules, also one that names none.
  const boxes = field.filter(':checkbox').add(field.is(':radio') ? radioGroupOf(field).add(field) : []);
  validator.listen(
    boxes.off('click.validate.watch'),
    'click.watch',
    (event) => void validator.validate(field, true, event),
  );
}

/** The form that is telling its result: whoever hears "validated" may send it. */
let announcing: Element | undefined;

function announce(form: JQuery, isValid: boolean): void {
  const before = announcing;
  announcing = form[0];
  try {
    form.data('isValid', isValid).triggerHandler('validated', [isValid]);
  } finally {
    announcing = before;
  }
}

/** The tab or the header that opens the section in which a field is hidden. */
function openerOf(field: JQuery): HTMLElement | undefined {
  const openers = $('[aria-controls]:visible');
  return [...field.parents('[id]:hidden')].flatMap((section) => controlling(openers, section.id).get())[0];
}

/** Validates a form in place of sending it. */
export function watchSubmit(validator: Validator): void {
  const form = validator.element.off('submit.validate.watch');
  validator.on('submit.watch', (event) => {
    if (announcing === form[0]) return;
    event.preventDefault();
    event.stopPropagation();
    if (isSentAgain(form) && decidingFields(form).some(isAwaited)) return;
    const focused = document.activeElement;
    whenJudged(
      form,
      () => validator.runRules(),
      (isValid) => {
        announce(form, isValid);
        // The first mistake may stand far above the button. Whoever has gone elsewhere meanwhile stays there.
        if (isValid || document.activeElement !== focused) return;
        const [seen] = $(focusableElems(form)).filter('.error:visible');
        (seen ?? openerOf(form.find('.error').first()))?.focus();
      },
    );
  });
}

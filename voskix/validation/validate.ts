// Runs the rules of one field and shows what they find.
import $ from 'jquery';
import { filterValidations } from './eventNames';
import { entryOf, FIELDS, isLocked, isOptedOut, radioGroupOf, value } from './fields';
import { addPositive, removePositive } from './messages/icons';
import { addMessage, removeMessage } from './messages/messages';
import { messagesOf } from './messages/store';
import { setIconOnParent } from './parentMarks';
import { setPrimaryBtn } from './primaryButton';
import { type RuleDone, typeOf, Validation, type ValidationRule } from './Validation';

/** One run of a rule: rejected when it finds an error. */
export type RuleRun = JQuery.Deferred<void>;

/** The event that asks for a validation, or a number where none does. */
export type Occasion = { readonly type?: string } | number | undefined;

const typeOfEvent = (event: Occasion): string => (typeof event === 'object' && event.type) || '';
/** The data key that says a validation for this event is waiting. */
export const markerOf = (event: Occasion): string => `handleEvent${typeOfEvent(event)}`;

/** Drops the validations that wait. */
export function dropWaiting(fields: JQuery): void {
  for (const type of ['blur', 'change', 'keyup']) fields.removeData(markerOf({ type }));
}

/** The newest run of each field's asynchronous rules. The answer to an older one speaks of a value that is gone. */
const newestRuns = new WeakMap<HTMLElement, Map<string, object>>();

/** The names of the rules that an event runs on a field. */
export function getTypes(field: JQuery, event?: Occasion): string[] {
  const select = field.filter('input.dropdown').prev().prev('select');
  const named =
    select.attr('data-validate') ??
    select.attr('data-validation') ??
    field.attr('data-validation') ??
    field.attr('data-validate');
  const type = typeOfEvent(event);
  const asked = filterValidations(field.attr('data-validation-events'), type);
  return [...(named?.match(/\S+/g) ?? [])]
    .filter((name) => !asked.length || asked.includes(name))
    .filter((name) => type !== 'keyup' || (name !== 'date' && name !== 'time')); // half typed, they would fail
}

function show(
  field: JQuery,
  rule: ValidationRule,
  passes: unknown,
  showsNow: boolean,
  failed: Set<string>,
): void {
  const { type } = typeOf(rule.type);
  if (rule.positive === false) removePositive(field);
  // A rule that fails without a text leaves it to another one to say what is wrong.
  if (passes || !rule.message) removeMessage(field, rule);
  else addMessage(field, rule, field.attr(`data-${type}-type`) !== 'tooltip', showsNow);
  if (passes && rule.positive && !failed.has(type)) addPositive(field);

  setIconOnParent(field, rule.type);
  for (const dialog of field.closest('.modal').add(field.closest('#calendar-popup')))
    setPrimaryBtn($(dialog));
  if (type === 'error')
    field.closest('form').triggerHandler('aftervalidate', { field, rule, isValid: passes });
}

/** Takes away what the page has held against a value that the field no longer has, or a rule that it no longer has. */
function dropOutdated(field: JQuery): void {
  const ids = getTypes(field).map((name) => Validation.rules[name]?.id ?? name);
  for (const message of messagesOf(field, 'error')) {
    const { id = '', refused } = message;
    const holds =
      refused === undefined ? ids.includes(id) || !Validation.rules[id] : refused === entryOf(field);
    if (holds) continue;
    removeMessage(field, message);
    setIconOnParent(field, 'error');
  }
}

/** Takes away what a field's rules have found, without running them. */
export function dropFindings(field: JQuery): void {
  for (const name of getTypes(field)) {
    const rule = Validation.rules[name];
    if (!rule) continue;
    removeMessage(field, rule);
    setIconOnParent(field, rule.type);
  }
}

/** Runs a field's rules. */
export function validate(given: JQuery, showsNow = false, event?: Occasion): RuleRun[] {
  given.removeData(markerOf(event));
  // A radio group has one message, which its first button with rules holds.
  const leader = given.is(':radio') ? radioGroupOf(given).filter(FIELDS).not(':disabled').first() : $();
  const field = leader.length ? leader : given;
  const [element] = field;
  const type = typeOfEvent(event);
  // What was found in the record before can't be mended here. Before a form is sent, read-only fields count too.
  const isShut = type ? isLocked(field) : field.is(':disabled');
  if (isShut && type !== 'blur') dropFindings(field);
  if (!element || isShut || isOptedOut(field)) return [];

  const content = value(field);
  dropOutdated(field);
  const failed = new Set<string>();
  const runs = newestRuns.get(element) ?? new Map<string, object>();
  newestRuns.set(element, runs);
  const done: RuleDone = (passes, isShownNow, name, deferred) => {
    const rule = Validation.rules[name];
    if (!rule) return;
    const { type, errorsForm } = typeOf(rule.type);
    if (runs.get(name) === failed) show(field, rule, passes, isShownNow, failed);
    if (!passes) failed.add(type);
    if (!passes && errorsForm) deferred.reject();
    else if (!errorsForm || !failed.has(type)) deferred.resolve();
  };

  return getTypes(field, event).flatMap((name) => {
    const rule = Object.hasOwn(Validation.rules, name) && Validation.rules[name];
    if (!rule) return [];
    const deferred = $.Deferred<void>();
    runs.set(name, failed);
    if (rule.async) rule.check(content, field, done, deferred);
    else done(rule.check(content, field), showsNow, name, deferred);
    return [deferred];
  });
}

// Waiting for rules that ask a server.
import $ from 'jquery';
import { entryOf, FIELDS } from './fields';
import type { RuleRun } from './validate';

/** Tells once whether rules have found no error. */
export function tellOutcome(runs: readonly RuleRun[], tell: (isValid: boolean) => void): void {
  $.when(...runs)
    .done(() => tell(true))
    .fail(() => tell(false));
}

/** The newest question about each form or dialog. An earlier one tells nothing any more. */
const questions = new WeakMap<Element, object>();

/** Runs the rules of a form or dialog, and tells whether they pass once all have answered about what stands there then. */
export function whenJudged(
  form: JQuery,
  run: () => readonly RuleRun[],
  tell: (isValid: boolean) => void,
  runs = run(),
): void {
  const [element] = form;
  if (!element) return;
  const entries = (): string => [...form.find(FIELDS)].map((field) => entryOf($(field))).join('\n');
  const [question, judged] = [{}, entries()];
  questions.set(element, question);
  tellOutcome(runs, (isValid) => {
    if (questions.get(element) !== question) return;
    // What was corrected while a rule was asking has not been judged.
    if (entries() === judged) tell(isValid);
    else whenJudged(form, run, tell);
  });
}

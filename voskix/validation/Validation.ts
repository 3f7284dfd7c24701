import $ from 'jquery';
import { availableDate, date, rangeDate, time } from './rules/dates';
import { email, emailPositive, enableSubmit, passwordConfirm, passwordReq, required } from './rules/text';
import type { BuiltInCheck, CellContext, Rules } from './rules/ValidationRule';

export type { RuleDone, ValidationRule } from './rules/ValidationRule';

export interface ValidationType {
  /** The name from which classes, data keys and events are formed. */
  type: string;
  titleMessageID: string;
  /** The key of the line by which a data grid points to such messages on its other pages. */
  pagingMessageID: string;
  /** A failure of this type makes field and form invalid; the other types only advise. */
  errorsForm: boolean;
  icon?: string;
}

/** The built-in rules: their names, their messages until their first check, and their checks. */
const BUILT_IN: readonly (readonly [name: string, message: string, check: BuiltInCheck])[] = [
  ['required', 'Required', required],
  ['date', 'Invalid Date', date],
  ['availableDate', 'Unavailable Date', availableDate],
  ['rangeDate', 'Range Dates', rangeDate],
  ['email', 'EmailValidation', email],
  ['enableSubmit', '', enableSubmit],
  ['emailPositive', 'EmailValidation', emailPositive],
  ['passwordReq', 'PasswordValidation', passwordReq],
  ['passwordConfirm', 'PasswordConfirmValidation', passwordConfirm],
  ['time', 'Invalid Time', time],
  ['test', 'Value is not valid (test).', (_rule, value) => value === '1'],
];

/** The types of messages, and the rules that fields name in "data-validate". A page adds its own to `rules`. */
export class ValidationRules {
  readonly ValidationTypes: Record<string, ValidationType> & { error: ValidationType };
  readonly rules: Rules = {};

  constructor() {
    const success = {
      type: 'success',
      titleMessageID: 'Success',
      pagingMessageID: 'SuccessOnPage',
      errorsForm: false,
    };
    this.ValidationTypes = {
      error: { type: 'error', titleMessageID: 'Error', pagingMessageID: 'ErrorOnPage', errorsForm: true },
      alert: { type: 'alert', titleMessageID: 'Alert', pagingMessageID: 'AlertOnPage', errorsForm: false },
      success,
      confirm: success,
      info: { type: 'info', titleMessageID: 'Info', pagingMessageID: 'InfoOnPage', errorsForm: false },
      icon: {
        type: 'icon',
        titleMessageID: 'Icon',
        pagingMessageID: 'IconOnPage',
        errorsForm: false,
        icon: 'user-profile',
      },
    };
    const { rules } = this;
    for (const [id, message, check] of BUILT_IN)
      rules[id] = {
        id,
        message,
        type: 'error',
        check(value, field, context) {
          return check(this, value, {
            field: $(field ?? []),
            rules,
            context: context as CellContext | undefined,
          });
        },
      };
  }
}

/** The registry of the page. */
export const Validation = new ValidationRules();
$.fn.extend({ validation: Validation });

/** The type of that name; what is no type counts as an error. */
export function typeOf(name: string | undefined): ValidationType {
  const { ValidationTypes: types } = Validation;
  return (name && Object.hasOwn(types, name) && types[name]) || types.error;
}

declare global {
  interface JQuery {
    readonly validation: ValidationRules;
  }
}

// The built-in checks of texts.
import $ from 'jquery';
import { Locale } from '../../locale/Locale';
import '../../page/listeners';
import { radioGroupOf, repeatedPassword } from '../fields';
import { setBlocked } from '../primaryButton';
import type { BuiltInCheck } from './ValidationRule';

const MAILBOX = "[\\p{L}\\p{M}\\p{N}_!#$%&'*+/=?^`{|}~-]+";
const EMAIL = new RegExp(
  `^${MAILBOX}(?:\\.${MAILBOX})*@(?:[\\w-]+\\.)*\\w[\\w-]{0,66}\\.[a-z]{2,16}(?:\\.[a-z]{2})?$`,
  'iu',
);
const STRONG_PASSWORD = /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z])(?=.*[^a-zA-Z\d])\S{10,}$/;

export function isNotEmpty(value: unknown): boolean {
  if (typeof value === 'string') return value.replace(/<[^>]*>/g, '').trim() !== '';
  if (typeof value === 'number') return !Number.isNaN(value);
  return Array.isArray(value) ? value.length > 0 : Boolean(value);
}

export const required: BuiltInCheck = (rule, value, { field }) => {
  rule.message = Locale.translate('Required');
  // The date is just being chosen.
  if (field.hasClass('datepicker') && $('#monthview-popup').is(':visible')) return true;
  return field.is(':radio') ? radioGroupOf(field).is(':checked') : isNotEmpty(value);
};

export const email: BuiltInCheck = (rule, value) => {
  rule.message = Locale.translate('EmailValidation');
  // The keyboard of a phone adds a blank.
  return !value || EMAIL.test(String(value).trim());
};

/** The sign-in buttons that this rule has switched. One may stand disabled in the markup, for the rule to enable. */
const switched = new WeakSet<Element>();

/** Always passes; it switches the button of a sign-in form. While the page signs in, that stays disabled. */
export const enableSubmit: BuiltInCheck = (_rule, value, { field, rules }) => {
  const isReady = value && (rules.email?.check(value, field) || rules.passwordConfirm?.check(value, field));
  for (const button of field.closest('.signin').find('button[type="submit"]')) {
    if (!switched.has(button)) $(button).enable();
    switched.add(button);
    setBlocked([button], !isReady);
  }
  return true;
};

export const emailPositive: BuiltInCheck = (rule, value, { field, rules }) => {
  rule.positive = String(value ?? '').trim() !== '' && !field.is('[readonly]');
  if (!rule.positive) return true;
  const passes = rules.email?.check(value, field);
  rule.message = passes ? '' : Locale.translate('EmailValidation');
  return passes;
};

export const passwordReq: BuiltInCheck = (rule, value) => {
  rule.message = Locale.translate('PasswordValidation');
  return !value || STRONG_PASSWORD.test(String(value));
};

export const passwordConfirm: BuiltInCheck = (rule, value, { field, rules }) => {
  rule.message = Locale.translate('PasswordConfirmValidation');
  const other = repeatedPassword(field).val();
  return !value || (value === other && rules.passwordReq?.check(other, field));
};

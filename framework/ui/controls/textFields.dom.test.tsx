/*
 * Drives the text controls in jsdom and compares three things: what they report, what the field
 * shows and which errors DetailStore holds. A typed text is held back until flushChanges runs, as
 * before a Save, or until the field is left, so most tests go through one of these before they
 * look at reports. Data that a control reads from elsewhere is dispatched or mocked before the
 * control is drawn.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { openSystem } from 'platform/links';
import { afterEach, expect, test, vi } from 'vitest';
import { CodeGroupIDs, HuxTableIDs } from '../../common/constants';
import { CommonDispatcher, dispatch } from '../../common/dispatch/CommonDispatcher';
import { features } from '../../common/facts/features';
import { base64 } from '../../core/codec/base64';
import { DetailStore } from '../../stores/DetailStore';
import { flushChanges } from '../kit/fields/useDelayedChange';
import { AddressControl } from './AddressControl';
import { ClearableInput } from './ClearableInput';
import { MailControl } from './MailControl';
import { NotebookChapterSelector } from './NotebookChapterSelector';
import { SingleLineTextBox } from './SingleLineTextBox';
import { field, fieldText, leave, message, paste, shown, type } from './testing/shown';

// Vitest lifts this call above the imports, so the controls get the mocked openSystem and the
// tests can read the links from it.
vi.mock('platform/links');
afterEach(() => {
  cleanup();
  document.body.replaceChildren(); // its notices
  vi.restoreAllMocks();
  DetailStore.clearAll();
  features.list = [];
});
const controlName = 'Account.City';
const errors = () => DetailStore.getFieldErrors().map(({ errorMessage }) => errorMessage);

test.each([
  ['the length of the layout', { maxLength: 3 }, 'abcdef', 'abc'],
  [
    'MaxLength before "Max Length"',
    { maxLength: 9, userDefinedData: { MaxLength: 2, 'Max Length': 4 } },
    'abcdef',
    'ab',
  ],
  ['255 where rules name no length', { userDefinedData: {} }, 'a'.repeat(300), 'a'.repeat(255)],
  ['capitals', { upperCaseOnly: 'true' }, 'po-7', 'PO-7'],
])('a text keeps to %s, and what was typed just before Save is reported', (_, rules, typed, kept) => {
  // Rules come before the layout: with MaxLength 2, "Max Length" 4 and a layout length of 9,
  // "abcdef" is cut to "ab".
  const { values } = shown(SingleLineTextBox, { controlName, ...rules });
  paste(typed);
  expect(values()).toEqual([]);
  act(flushChanges);
  expect(values()).toEqual([kept]);
  // Leaving puts the reported text into the box; "po-7" becomes "PO-7" there only now.
  leave();
  expect(field().value).toBe(kept);
});

const KEY = 'A5500000-0000-4000-8000-000000000001';
// With either feature on, a value in the form of a key is shown as empty, while a readable text
// such as "Seal" stays.
test.each([
  ['', KEY, KEY],
  ['LinkK8ProductRecordsToOpportunityMobile', KEY, ''],
  ['LinkK8ProductRecordsToActivityMobile', KEY, ''],
  ['LinkK8ProductRecordsToActivityMobile', 'Seal', 'Seal'],
])('with the feature "%s", a product line shows %s as "%s"', (FeatureID, value, text) => {
  features.list = [{ FeatureID, Enabled: true }];
  shown(SingleLineTextBox, { controlName, value, mainTableId: HuxTableIDs.KEY_MAINTABLE_ACTIVITYPRODUCT });
  expect(field().value).toBe(text);
});

const formatted = { controlName, userDefinedData: { type: '@FormatField', Format: ['(nnn) nnn-nnnn'] } };

test('a text is set into its pattern when it is left or saved, never under the caret', () => {
  // The handler does nothing but has to be given: without a listener no format is checked or
  // applied.
  const { values } = shown(SingleLineTextBox, { ...formatted, handleFieldFormatError: () => undefined });
  type('5551234567');
  act(flushChanges);
  // The report already carries the pattern while the box keeps the bare digits, even though the
  // owner has handed the formatted text back.
  expect([values(), field().value]).toEqual([['(555) 123-4567'], '5551234567']);
  leave();
  expect([field().value, errors()]).toEqual(['(555) 123-4567', []]);
});

test('a text that fills no pattern stays as it was typed, says so and stops the Save', () => {
  const handleFieldFormatError = vi.fn();
  const { values, unmount } = shown(SingleLineTextBox, { ...formatted, handleFieldFormatError });
  type('12 ab 3');
  // The error is in the store from the first keys on, but its message waits until the field is
  // left.
  expect([message(), errors().length]).toEqual([undefined, 1]);
  leave();
  // The example fills each n of the pattern with the next digit, counting from 1 and going from 9
  // to 0.
  expect([values().at(-1), message()]).toEqual(['12 ab 3', 'Enter it like this: (123) 456-7890']);
  expect(handleFieldFormatError).toHaveBeenLastCalledWith(['(nnn) nnn-nnnn'], false, 'Field', true);
  // The error has to go with its field, or a field that is no longer drawn would go on stopping
  // the Save.
  unmount();
  expect(errors()).toEqual([]);
});

// Too short, exactly filling and too long for the ten digits of the pattern.
test.each(['123', '5551234567', '555123456789'])(
  'the loaded value %s is neither changed nor an error while nobody touches it',
  (value) => {
    const { values } = shown(SingleLineTextBox, {
      ...formatted,
      value,
      handleFieldFormatError: () => undefined,
    });
    // Leaving an untouched field does nothing, so even 5551234567, which fills the pattern, is not
    // rewritten.
    leave();
    expect([values(), errors(), field().value]).toEqual([[], [], value]);
  },
);

test('a text that was stored longer than its field allows loses only what is deleted', () => {
  const { values } = shown(SingleLineTextBox, {
    controlName,
    userDefinedData: { MaxLength: 4 },
    value: 'Seal 12',
  });
  // Six characters are still over the limit of 4, yet they stay because the text only got shorter.
  // Cutting to the limit would lose stored text at the first deletion.
  paste('Sea 12');
  act(flushChanges);
  expect(values()).toEqual(['Sea 12']);
});

test('a blank that a phone has put behind a suggestion is no part of a single line', () => {
  // The expression allows no blank at all, so this passes only if the text is trimmed before it is
  // checked.
  const userDefinedData = { type: '@ValidateFields', RegEx: ['^\\S+@\\S+$'], ErrorMessage: 'No address' };
  const { values } = shown(MailControl, { controlName, userDefinedData });
  type('ines@mill.test ');
  expect(errors()).toEqual([]);
  leave();
  expect([field().value, values(), message()]).toEqual(['ines@mill.test', ['ines@mill.test'], undefined]);
});

test('the message of an expression goes as soon as the text is right', () => {
  const userDefinedData = { type: '@ValidateFields', RegEx: ['@.'], ErrorMessage: 'No address' };
  shown(MailControl, { controlName, userDefinedData });
  // Nothing follows the @ yet, so "@." fails; the x typed later makes it match without the field
  // being left again.
  type('ines@');
  leave();
  expect([message(), errors()]).toEqual(['No address', ['No address']]);
  type('x');
  expect([message(), errors()]).toEqual([undefined, []]);
});

test('an address from data adds nothing to the mail', () => {
  shown(MailControl, { controlName, value: 'a@b.c?cc=spy@evil.test,x@y.z', isReadOnly: true });
  fireEvent.click(screen.getByRole('button'));
  // Only the first @ stays plain. The question mark, equals sign, comma and later @ are encoded,
  // so a mail program reads neither a cc nor a second recipient.
  expect(openSystem).toHaveBeenLastCalledWith('mailto:a@b.c%3Fcc%3Dspy%40evil.test%2Cx%40y.z');
});

test('the map gets the address with the city and country of its record', () => {
  const codeGroups = {
    [CodeGroupIDs.KEY_CODEGROUP_COUNTRYCODE]: [{ PrimaryKey: 'SE', Description: 'Sweden' }],
  };
  dispatch('FETCH_CODE_CODE_GROUPS_FROM_DB_DONE', { codeGroups });
  // The record spells the country "se" and the code group "SE"; the name must be found all the
  // same.
  dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', {
    entityData: { Account: { City: 'Lund', CountryCODE: 'se' } },
  });
  shown(AddressControl, { controlName: 'Account.Address', value: 'Mill 4' });
  fireEvent.click(screen.getByRole('button', { name: 'Show on map' }));
  expect(openSystem).toHaveBeenLastCalledWith(expect.stringContaining('q=Mill%204%2C%20Lund%2C%20Sweden'));
});

test('a changed owner is warned of until it is changed back', () => {
  const owner = 'AccountOwner.CRMUserID';
  // The stored owner is the number 5 and the changes hold texts, so "5" has to count as changed
  // back.
  dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', { entityData: { AccountOwner: { CRMUserID: 5 } } });
  const changes = vi.spyOn(DetailStore, 'getDeltaEntityData').mockReturnValue({ [owner]: '6' });
  const { give } = shown(SingleLineTextBox, { controlName: owner, value: '6' });
  expect(screen.queryByText(/changes will not be saved/)).not.toBeNull();
  // The mock tells nobody of its new value; give() draws the control again so that it is read.
  changes.mockReturnValue({ [owner]: '5' });
  give({ value: '5' });
  expect(screen.queryByText(/changes will not be saved/)).toBeNull();
});

test('chapters stand by title behind the default one; the one that was asked for opens and reports under its code', () => {
  // The default chapter C comes first, then A and B by title. The table is "T" here and "t" in the
  // control, so letter case must not matter.
  dispatch('FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE', { T: 'c' });
  const { heard } = shown(NotebookChapterSelector, {
    controlName: 'AccountNotebook.Notebook',
    mainTableId: 't',
    codeGroup: ['B', 'A', 'C'].map((Description) => ({ PrimaryKey: Description.toLowerCase(), Description })),
    value: [{ AccountNotebookCODE: 'a', Notebook: base64.encode('Gate') }],
    controlLocation: { groupIndex: 0, sectionIndex: 1, fieldsIndex: 2, defaultNotebook: 'a' },
    dataGroupIndex: 0,
    dataSectionIndex: 1,
    index: 2,
  });
  expect(screen.getAllByRole('heading').map(({ textContent }) => textContent)).toEqual(['C', 'A', 'B']);
  const open = screen.getByRole<HTMLTextAreaElement>('textbox');
  expect([open.value, document.activeElement]).toEqual(['Gate', open]);
  fireEvent.change(open, { target: { value: 'Gate 2' } });
  act(flushChanges);
  // Only the edited chapter is reported, encoded again as base64 and with its code behind the
  // control's name.
  expect(heard).toEqual([['AccountNotebook.Notebook.a', base64.encode('Gate 2')]]);
});

test('notes need both rights to be written, and are shown even when they are no base64', () => {
  // Create alone is not enough, so the notes are drawn as locked output; a text that cannot be
  // decoded appears as it is.
  shown(NotebookChapterSelector, { controlName, value: 'not base64!', notebookPermission: { Create: true } });
  expect([field().tagName, fieldText()]).toEqual(['OUTPUT', 'not base64!']);
});

test('a clearable input announces the empty search first, then each text', () => {
  const searches: unknown[] = [];
  // Registered before the input is drawn, because the first empty search comes before anything is
  // typed.
  CommonDispatcher.register(({ type, data }) => type === 'TRIGGER_SEARCH' && searches.push(data));
  // The wrapper drops the owner's properties, as this input announces its text by dispatch and not
  // through onValueChange.
  shown(() => <ClearableInput placeholder="Field" />, { controlName });
  type('ab');
  fireEvent.click(screen.getByRole('button', { name: 'Clear' }));
  expect(searches).toEqual(['', 'a', 'ab', '']);
});

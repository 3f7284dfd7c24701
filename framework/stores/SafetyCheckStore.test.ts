/*
 * Checks the safety check store by dispatching actions and reading the getters, with a listener
 * that notes the names of the events. Before each test the store is cleared and loaded with two
 * tasks, `t1` and `t2`, under two elements. The tests cover how edits and failures affect each
 * other, how editable columns are read from a form's field, and how they get their attributes.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { DialogMeta } from '../common/records/dialogs';
import { SafetyCheckStore, type SafetyTask, type TaskFailure } from './SafetyCheckStore';
import './SettingsStore';

const VALUE = 'ServiceAssignmentElementValue.ReportedValue';
const REMARK = 'ServiceAssignmentElementValue.Remark';
/**
 * Makes new objects on each call: the store writes entered values into these very records, so
 * shared ones would carry edits from one test to the next.
 */
const task = (PrimaryKey: string): SafetyTask => ({
  ServiceAssignmentElementValue: { PrimaryKey, ReportedValue: '5', Remark: 'worn' },
});
/**
 * Searches the tasks of all elements and gives undefined when none has the key.
 */
const recordOf = (key: string) =>
  Object.values(SafetyCheckStore.getSafetyCheckList())
    .flat()
    .find((one) => one.ServiceAssignmentElementValue.PrimaryKey === key)?.ServiceAssignmentElementValue;
/**
 * Both columns get the same `ErrorType`, but the store looks only at that of the reported value
 * when it decides whether to empty the remark.
 */
const failure = (ErrorType: 'MISMATCH' | 'MANDATORY'): TaskFailure => ({
  [VALUE]: { ErrorMessage: 'wrong', ErrorType, Empty: false },
  [REMARK]: { ErrorMessage: 'blank', ErrorType, Empty: true, Mandatory: true },
  ServiceAssignmentElementID: 'e1',
});
const events: string[] = [];
SafetyCheckStore.addChangeListener(({ event }) => events.push(event));

beforeEach(() => {
  SafetyCheckStore.clear();
  dispatch('FETCH_SAFETY_INSPECTION_SUCCESS', [{ e1: [task('t1')], e2: [task('t2')] }]);
  // Comes last, so that the event of the load above is not counted. The array is emptied in place
  // because the listener goes on pushing into it.
  events.length = 0;
});

it('a new value takes back what was wrong with the old one', () => {
  // `T1` differs in case from the `t1` of the edit: failures are matched without regard to case,
  // while the record is found by its exact key.
  const failedSafetyInspectionIDs = { T1: 'wrong', t2: 'wrong' };
  dispatch('ON_SAFETY_CHECK_FAILED', { failedSafetyInspectionIDs, errorMessageList: [] });
  // Without a `columnName` the edit goes to the reported value.
  dispatch('ON_SAFETY_INSPECTION_ITEM_CHANGED', { serviceAssignmentElementValueID: 't1', reportValue: '6' });
  expect(recordOf('t1')?.ReportedValue).toBe('6');
  expect(SafetyCheckStore.getFailedSafetyInspectionIDs()).toEqual({ t2: 'wrong' });
});

it('a new remark leaves the message of the value', () => {
  const errorMessageList: string[] = [];
  dispatch('ON_SAFETY_CHECK_FAILED', {
    failedSafetyInspectionIDs: { t1: failure('MANDATORY') },
    errorMessageList,
  });
  dispatch('ON_SAFETY_INSPECTION_ITEM_CHANGED', {
    serviceAssignmentElementValueID: 't1',
    columnName: REMARK,
    reportValue: 'replaced',
  });
  expect(recordOf('t1')).toMatchObject({ ReportedValue: '5', Remark: 'replaced' });
  // A failure with a message for each column stays in the list; only the message of the edited
  // column becomes null.
  expect(SafetyCheckStore.getFailedSafetyInspectionIDs()?.t1).toMatchObject({
    [VALUE]: { ErrorMessage: 'wrong' },
    [REMARK]: { ErrorMessage: null },
  });
});

it('a value out of its limits needs a new remark, where failures are reported', () => {
  const failed = {
    failedSafetyInspectionIDs: { t1: failure('MISMATCH'), t2: failure('MANDATORY') },
    errorMessageList: ['t1 is wrong'],
  };
  dispatch('ON_SAFETY_CHECK_FAILED', failed);
  // The setting is not on yet, so the failure leaves the remark as it was.
  expect(recordOf('t1')?.Remark).toBe('worn');

  // `beforeEach` clears only the safety check, so it does not turn this setting off again.
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { reportsafetyinspectionagaintaskfailed: 'true' });
  events.length = 0;
  dispatch('ON_SAFETY_CHECK_FAILED', failed);
  // `t1` failed with a `MISMATCH` and loses its remark; `t2` failed with `MANDATORY` and keeps it.
  expect([recordOf('t1')?.Remark, recordOf('t2')?.Remark]).toEqual(['', 'worn']);
  // Emptying a remark this way must not clear its message, as an edit by the technician would.
  expect(SafetyCheckStore.getFailedSafetyInspectionIDs()).toEqual(failed.failedSafetyInspectionIDs);
  // The remark of `t1` is emptied before the failure is announced, so its event comes first. `t2`
  // adds none.
  expect(events).toEqual(['ON_SAFETY_CHECK_VALUE_CHANGED', 'ON_SAFETY_CHECK_FAILED']);
});

// Read-only columns are paired with the editable ones by position. A single name counts as a list
// of one, so `T.C` goes to `T.A` and `T.B` gets none; a blank holds a place and becomes undefined,
// which moves `T.C` to `T.B`.
it.each([
  [{ Col: ['T.A', 'T.B'], ReadOnlyRightColumn: 'T.C' }, ['T.C', undefined]],
  [{ Col: ['T.A', 'T.B'], ReadOnlyRightColumn: [' ', 'T.C'] }, [undefined, 'T.C']],
  [{ Col: 'T.A' }, [undefined]],
])('the columns that can be edited: %j', (rules, readOnly) => {
  const userdefineddata = `VOKL@EditFilterList=${JSON.stringify(rules).replaceAll('"', '%22')}`;
  const FieldAttributes = { type: 'EditableFilterControl', userdefineddata };
  const columns = SafetyCheckStore.processEditableColumns({ FieldAttributes });
  expect(columns?.map((column) => column.readOnlyColumnName)).toEqual(readOnly);
  // Only the kind of the rules changes here, the type of the field stays, so the null below comes
  // from the kind alone.
  const other = { ...FieldAttributes, userdefineddata: userdefineddata.replace('Edit', 'Other') };
  expect(SafetyCheckStore.processEditableColumns({ FieldAttributes: other })).toBeNull();
});

it('columns get their attributes whether the form or the list comes first', () => {
  const heard = vi.fn();
  SafetyCheckStore.addListener('FETCH_DIALOG_FOR_INLINE_EDIT_DONE', heard);
  const field = { '@attributes': { name: REMARK, type: 'Notes', mandatory: '1' } };
  // The group needs an id other than that of the inspection tasks, whose group the store leaves
  // out.
  const group = [{ '@attributes': { id: 'g' }, section: [{ fields: { field: [field] } }] }];
  dispatch('FETCH_DIALOG_FOR_INLINE_EDIT_DONE', { dialog: { groups: { group } } } as unknown as DialogMeta);
  const columns = [{ columnName: REMARK }];
  // The columns are the sixth item of the payload. They arrive after the form here; the getter
  // joins the two on each read, so neither has to wait for the other.
  dispatch('FETCH_SAFETY_INSPECTION_SUCCESS', [{}, {}, {}, [], undefined, columns]);
  expect(SafetyCheckStore.getEditableColumns()).toMatchObject([{ columnAttributes: { mandatory: '1' } }]);
  expect(heard).toHaveBeenCalledOnce();
});

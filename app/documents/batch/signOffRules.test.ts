/*
 * Runs `refuseSignOff` over a table of signer kinds, selections and switches. Each row gives only
 * the fields that matter to it, and `selected` makes the assignments from them. An expected
 * undefined means that signing is allowed.
 */
import { expect, test } from 'vitest';
import type { ServiceAssignmentDetail } from '../../selection/Batch';
import type { SignatureKind } from '../signatureRecords';
import { selected } from '../testing/withDocuments';
import { refuseSignOff, type SignOffSwitches } from './signOffRules';

const GUID = '11111111-AAAA-4AAA-8AAA-111111111111';
const NO = { reason: 'not allowed' };
const off = { handlesSeveral: false, maySignAgain: false };
const feature = { ...off, handlesSeveral: true };
const setting = { ...off, maySignAgain: true };
const both = { handlesSeveral: true, maySignAgain: true };
/**
 * Only the first counts as signed: the text 'NULL' is no GUID. That is why the refusal below lists
 * one label, although two assignments are selected.
 */
const signed = [{ CustomerGUVIdentifier: GUID }, { CustomerGUVIdentifier: 'NULL', AssignmentNumber: '20' }];

// The status range applies only with both switches on: 140 passes with the feature alone and is
// refused with both. With the feature off, `isSignable` decides instead, so 180 is refused under
// `setting` yet allowed under `both`.
test.each<[string, SignatureKind, Partial<ServiceAssignmentDetail>[], SignOffSwitches, unknown]>([
  ['nothing selected', 'technician', [], feature, NO],
  ['two customers', 'customer', [{}, { AccountID: 'B' }], feature, NO],
  ['the technician for two customers', 'technician', [{}, { AccountID: 'B', Status: 153 }], off, undefined],
  ['deferred work', 'customer', [{}, { Status: '180' }], setting, NO],
  ['deferred work, several signatures', 'customer', [{ Status: '180' }, { Status: '145' }], both, undefined],
  ['work not begun, several signatures', 'customer', [{ Status: '140' }], both, NO],
  ['approved work, several signatures', 'customer', [{ Status: '190' }], both, NO],
  ['any status with the feature alone', 'customer', [{ Status: '140' }], feature, undefined],
  ['signed before', 'customer', signed, off, { reason: 'exists', assignments: ['4711-10'] }],
  ['signed before, by the other', 'technician', signed, off, undefined],
  ['signed before, and may again', 'customer', signed, setting, undefined],
])('%s', (_, kind, assignments, switches, refusal) => {
  expect(refuseSignOff(kind, assignments.map(selected), switches)).toEqual(refusal);
});

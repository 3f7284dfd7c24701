/*
 * Runs a table of reports through both permission functions, so that whether the edit button is
 * there and what it does are checked on the same state.
 */
import { features } from 'tavrin-common/common/facts/features';
import { expect, test } from 'vitest';
import { timeReportEdit, timeReportIsForEdit } from './editPermission';

test.each([
  [0, null, false, true, 'edit or delete'],
  [10, null, false, true, 'edit or delete'],
  [10, 'CACHED', false, true, 'refused'],
  [15, null, true, true, 'refused'],
  [0, null, true, true, 'edit'],
  [20, null, false, false, 'edit'],
  [20, 'CACHED', false, true, 'edit'],
] as const)(
  'a report of status %i, kept as %s, failed: %s, has a button: %s, which means: %s',
  (Status, cacheStatus, hasFailedTransaction, hasButton, meaning) => {
    // Without this feature timeReportIsForEdit is false for any report; timeReportEdit does not
    // look at it.
    features.list = [{ FeatureID: 'EnhancedTimeReporting', Enabled: true }];
    const open = { report: { Status, TimeReportMode: 0 }, cacheStatus, hasFailedTransaction };
    expect([timeReportIsForEdit(open), timeReportEdit(open)]).toEqual([hasButton, meaning]);
  },
);

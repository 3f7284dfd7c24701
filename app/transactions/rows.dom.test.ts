/*
 * Checks how a transaction row looks and reacts, which form or dialog corrects it, and how it is
 * named after its job. The cases build rows from one failed sample row and pass them to the real
 * functions, with the enabled features set through the shared feature list.
 */
import { type FeatureConstants, TableIDs, TransactionType } from 'tavrin-common/common/constants';
import { features } from 'tavrin-common/common/facts/features';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { layoutOf, rowOf } from 'tavrin-common/ui/lists/testing/rows';
import { expect, test } from 'vitest';
import { detailPath } from '../base/navigation/detailRoute';
import { dialogFor, routeFor, rowToSelect } from './rowActions';
import { rowState, type Table } from './rowState';
import { addWorkOrderDetails } from './workOrderTexts';

type Kind = keyof typeof TransactionType;
const EDIT = 'AllowTechEditCacheInTransactionManager';

/**
 * The values in "more" come last and win over the defaults, also when they are undefined.
 */
const row = (kind: Kind, more: Partial<TransactionRow> = {}): TransactionRow => ({
  TransactionType: TransactionType[kind].Value,
  Request: TransactionType[kind].Name,
  TableID: 'TABLE',
  Key: 'KEY',
  ServiceAssignmentID: 'JOB',
  ElementID: 'ELEMENT',
  EquipmentID: null,
  CreateDate: 0,
  Assignment: '',
  RequestStatus: 'Failed',
  ResponseErrorMessage: '',
  CanEdit: false,
  CanResend: true,
  CanCancel: true,
  ...more,
});

// Columns are table, kind, status, enabled features and the expected marks; an empty text means a
// plain row that ignores taps. A queued AddMaterial in the cached table shows the rule for
// editing: it answers a tap only with the EDIT feature. AddTimeTransaction is grey without its own
// feature, and its failure then shows no error.
test.each<[Table, Kind, string, FeatureConstants[], string]>([
  ['processed', 'AddMaterial', 'Failed', [], 'error, tap'],
  ['processed', 'AddMaterial', 'Completed', [EDIT], ''],
  ['processed', 'ChangeStatus', 'Failed', [EDIT], 'error, tap'],
  ['processed', 'AddTimeTransaction', 'Failed', [], 'grey'],
  ['processed', 'AsBuiltRemove', 'Failed', ['AsBuiltRemoveAndInstall'], 'error, tap'],
  ['cached', 'AddMaterial', 'Queued', [], ''],
  ['cached', 'AddMaterial', 'Queued', [EDIT], 'tap'],
  ['cached', 'AddMaterial', 'For Resending', [], 'error, tap'],
  ['cached', 'AddMaterial', 'For Resending', [EDIT], 'error, tap'],
  ['cached', 'AddMaterial', 'In Progress', [EDIT], ''],
  ['cached', 'DeleteMaterial', 'For Resending', [], 'error, tap'],
  ['cached', 'AddTimeTransaction', 'Draft', [EDIT, 'EnhancedTimeReporting'], 'tap'],
  ['cached', 'ChangeStatus', 'Queued', [EDIT], 'grey'],
  ['cached', 'ChangeStatus', 'For Resending', [EDIT], 'error, tap'],
  ['cached', 'None', 'Queued', [EDIT], 'error, tap'],
  ['processed', 'None', 'Failed', [EDIT], 'error'],
])('%s %s, %s, with %j: %s', (table, kind, RequestStatus, enabled, expected) => {
  // Replaces the whole list, so no feature carries over from the case before.
  features.list = enabled.map((FeatureID) => ({ FeatureID, Enabled: true }));
  // A request ID keeps a failed ChangeStatus from turning grey under EDIT; the queued one in the
  // cached table has none and does.
  const ORREXRequestTableID = table === 'processed' ? 'REQUEST' : undefined;
  // The kind None stands in for an unreadable row. Only AddMaterial can be edited, so a refused
  // DeleteMaterial opens because it can be given up. With no marks, the row's own status counts.
  const state = rowState(
    row(kind, {
      ...{ RequestStatus, ORREXRequestTableID, IsUnreadable: kind === 'None' },
      CanEdit: kind === 'AddMaterial',
    }),
    table,
    [],
  );
  const found = [state.hasError && 'error', state.isClickable && 'tap', state.isDisabled && 'grey'];
  expect(found.filter(Boolean).join(', ')).toBe(expected);
});

// The last column is the form and the key. "null" means that the kind has no form of its own in
// the map.
test.each<[Kind, string, string]>([
  ['AddMaterial', 'TABLE', 'Material/KEY'],
  ['AddWorkOrder', TableIDs.ServiceAssignment, 'CreateWorkOrder/JOB'],
  ['UpdateServiceRepairNotebook', TableIDs.ServiceAssignment, 'MultipleServiceErrorReportUpdate/JOB'],
  ['UpdateMCO', TableIDs.ServiceAssignment, 'null/JOB'],
  ['AddTimeTransaction', 'TABLE', 'null/KEY'],
])('%s is corrected in %s, %s', (kind, table, form) => {
  // rowToSelect has to run before routeFor, which moves only new orders and requests to their
  // assignment. Without it UpdateMCO would keep TABLE and KEY.
  expect(detailPath(routeFor(rowToSelect(row(kind, { ORREXRequestTableID: 'REQUEST' }))))).toBe(
    `/childdetail/${table}/AA2A85C7-8AA4-BC26-BC26-E4C856B3C379/${form}/null/ELEMENT/null/true/REQUEST/${TransactionType[kind].Value}`,
  );
});

test('a failed change of status can be resent, but not given up', () => {
  expect(dialogFor(row('ChangeStatus'))).toBe('RESEND_CONFIRM_DIALOG');
  expect(dialogFor(row('DeleteMaterial'))).toBe('ACTION_CONFIRM_DIALOG');
});

test('a change that does not know its order takes the text of its job in the agenda', () => {
  const layout = layoutOf([
    'ServiceAssignment.ServiceAssignmentID',
    'ServiceOrderHead.OrderNumber',
    'ServiceAssignment.ServiceAssignmentNumber',
    'ServiceAssignmentElement.ElementNumber',
  ]);
  // The row's own ServiceAssignmentID is null, so the job can be found only through the ID nested
  // in DataMap.
  const line = (ServiceAssignmentID: string, number: string) =>
    row('AddMaterial', {
      ServiceAssignmentID: null,
      Assignment: ` (${number})`,
      ServiceLineNumber: number,
      DataMap: { ServiceLine: { ServiceAssignmentID } },
    });
  // "job" and "JOB" differ in case only and match the same agenda row. "OTHER" is not in the
  // agenda and has no goods, which leaves an empty name. "9-9-9" has no DataMap and stays
  // untouched.
  const rows = [
    line('job', '10'),
    line('JOB', '20'),
    line('OTHER', '30'),
    row('AddMaterial', { Assignment: '9-9-9' }),
    row('ChangePOLine', {
      ServiceAssignmentID: null,
      DataMap: { PurchaseOrderLine: { OrderNumber: 'PO-1', LineNumber: 10 } },
    }),
  ];
  // The cells follow the order of the layout's columns: ID, order 4711, assignment 10, element 1.
  // Line number 20 therefore gives "4711-10 (20)".
  const named = addWorkOrderDetails(rows, [rowOf('JOB', ['JOB', '4711', 10, 1])], layout);
  expect(named.map(({ Assignment }) => Assignment)).toEqual([
    '4711-10 (10)',
    '4711-10 (20)',
    '',
    '9-9-9',
    'PO-1-10',
  ]);
});

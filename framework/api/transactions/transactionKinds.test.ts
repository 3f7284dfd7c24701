/*
 * Runs pending changes through the mapping to a request name and type value, one table row per
 * case, and then checks the fallback for rows of the server's log. A row gives the entity name,
 * the id, the current entities and the two expected results. The shared test body builds a cached
 * record from the first two and compares the whole answer. The second test calls the two smaller
 * functions directly, as they need no cached record.
 */
import { expect, test } from 'vitest';
import { blankRecord } from '../../common/cache/mergeUpload';
import { features } from '../../common/facts/features';
import type { EntityMap } from '../../common/records/uploads';
import { getTransactionTypeValue, mapTransactionExecution, mapTransactionType } from './transactionKinds';

/**
 * Expected as the key in each case, also where the record's own id is this one with "_17" after
 * it.
 */
const ID = '3B03B510-61C0-44F3-90A5-7BB83C9C8A43';
/**
 * `more` adds fields to the line: a ServiceLineNumber turns the expected "Add Material" into
 * "Change Material".
 */
const line = (LineType: number, more = {}): EntityMap => ({ ServiceLine: { LineType, ...more } });
/**
 * The assignment supplies the expected key, and the element's Status picks the request: 110 gives
 * "Reject Operation", while 145 has no request of its own and gives "Change Status".
 */
const status = (Status: number): EntityMap => ({
  ServiceAssignment: { PrimaryKey: ID },
  ServiceAssignmentElement: { Status },
});
/**
 * Nested as the signature rule walks it: it looks for the attribute by its name and compares the
 * value with a fixed text.
 */
const signature = { item: { attrs: { attr: [{ name: 'VOKL_DocType', value: 'Technician Signature' }] } } };

/**
 * Rows that expect a name together with "0", such as "Print Invoice", cover kinds that have a name
 * but no value of their own. The labor line has a number and still expects "Add Labor", as labor
 * has no separate change request.
 */
const cases: [entityName: string, entityId: string, entities: EntityMap, request: string, value: string][] = [
  ['ServiceAssignment', ID, { ServiceAssignment: { InternalStatus: 20 } }, 'Add Work Order', '9'],
  ['ServiceAssignment', ID, { ServiceAssignment: { InternalStatus: 7 } }, 'None', '0'],
  ['ServiceAssignment', ID, { ServiceAssignment: { PrimaryKey: ID } }, 'None', '0'],
  [
    'ServiceAssignment',
    ID,
    { ServiceAssignment: {}, ServiceRepairNotebook: { TextData: 'x' } },
    'Add Service Error Report',
    '15',
  ],
  ['ServiceAssignment', `${ID}_17`, status(110), 'Reject Operation', '17'],
  ['ServiceAssignment', `${ID}_17`, status(145), 'Change Status', '12'],
  [
    'ServiceAssignment',
    `${ID}_17`,
    { ServiceAssignment: { PrimaryKey: ID, IsComplete: 1 } },
    'Complete Operation',
    '14',
  ],
  ['ServiceLine', ID, line(11), 'Add Material', '1'],
  ['ServiceLine', ID, line(11, { ServiceLineNumber: 3 }), 'Change Material', '2'],
  ['ServiceLine', ID, line(2, { ServiceLineNumber: 3, LineStatus: 94 }), 'Delete Misc Cost', '6'],
  ['ServiceLine', ID, line(3, { ServiceLineNumber: 3 }), 'Add Labor', '7'],
  ['ServiceLine', ID, line(99), 'None', '0'],
  ['AssignmentMeter', ID, {}, 'Update Assignment Meter', '25'],
  ['AsBuiltStructureMeters', ID, {}, 'Update As Built Structure Meters', '31'],
  ['AsBuiltRemoveInstall', ID, { AsBuiltRemoveInstall: {} }, 'As Built Remove', '32'],
  [
    'AsBuiltRemoveInstall',
    ID,
    { AsBuiltRemoveInstall: { InstallAsBuiltStructureID: ID } },
    'As Built Install',
    '33',
  ],
  ['PrintInvoice', ID, {}, 'Print Invoice', '0'],
  [
    'ServiceAssignmentReportedTime',
    ID,
    { ServiceAssignmentReportedTime: { TimeSuffix: null } },
    'Add Time Transaction',
    '36',
  ],
  [
    'ServiceAssignmentReportedTime',
    ID,
    { ServiceAssignmentReportedTime: { TimeSuffix: 2 } },
    'Update Time Transaction',
    '37',
  ],
  [
    'ServiceAssignmentReportedTime',
    ID,
    { ServiceAssignmentReportedTime: { Status: 99 } },
    'Delete Time Transaction',
    '38',
  ],
  ['TechnicianSignature', ID, { Signature: signature }, 'Upload technician signature in KABRO', '0'],
];
test.each(cases)('%s %s %o: %s', (entityName, entityId, currentEntities, request, transactionType) => {
  // Replaces the whole list, so this is the one feature in it. The signature rule yields nothing
  // without it.
  features.list = [{ FeatureID: 'HandlingMultipleSignatures', Enabled: true }];
  const dataForCache = { ...blankRecord(entityId), entityName };
  expect(mapTransactionType({ queueId: '', entityId, dataForCache, currentEntities })).toEqual({
    tableName: entityName === 'AssignmentMeter' ? 'EquipmentMeter' : entityName,
    key: ID,
    request,
    transactionType,
  });
});

test('the server leaves the kind of some transactions to their table', () => {
  const meter = '1FF13534-2E82-4CE1-958D-003D9A0B2361';
  // The first two have no value of their own, so the meter table decides, with and without an
  // assignment. 14 is kept although the table matches, and "Complete" is not numeric and has no
  // table, which leaves "0".
  expect([
    getTransactionTypeValue(0, meter, null),
    getTransactionTypeValue('0', meter, ID),
    getTransactionTypeValue(14, meter, ID),
    getTransactionTypeValue('Complete', undefined, null),
  ]).toEqual(['26', '25', '14', '0']);
  // A completed operation can't be edited after a refusal, but a meter reading on an assignment
  // can.
  expect([mapTransactionExecution('14').canEdit, mapTransactionExecution('25').canEdit]).toEqual([
    false,
    true,
  ]);
});

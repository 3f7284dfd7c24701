/*
 * Checks which header buttons a record gets and which entries of its menu can be used. Each row of
 * the two tables holds a name, what sets the case apart from a plain assignment at work, and the
 * expected names in order, joined by spaces. The rows are only data: recordOf turns one into a
 * full record while its test runs, and switches the global feature list on the way. Because of
 * that, and of what the menu test stores, afterEach resets both places.
 */
import { TableIDs } from 'tavrin-common/common/constants';
import { standingOf } from 'tavrin-common/common/entities/standing';
import { features } from 'tavrin-common/common/facts/features';
import type { Feature } from 'tavrin-common/common/records/session';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { statusFlow, statusList } from 'tavrin-server/data/statusFlow';
import { afterEach, expect, test } from 'vitest';
import { type StatusFlow, StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import type { FormView, OpenRecord } from '../OpenRecord';
import { headerButtons } from './ChildDetailHeaderLogic';
import { optionsMenu } from './optionsMenu';

/**
 * The standing cannot be given, because recordOf derives it from the cache status, the table and
 * the loaded entities; a case adds only the refused requests. The status is a short way to fill
 * the summary, and feature names the one feature that is on.
 */
interface Case extends Partial<Omit<OpenRecord, 'route' | 'view' | 'standing'>> {
  refused?: OpenRecord['standing']['refused'];
  route?: Partial<OpenRecord['route']>;
  view?: Partial<FormView>;
  status?: number;
  feature?: string;
}

/** An assignment at work, online, on a tab with a field to edit; but for what the case says. */
function recordOf({
  route,
  view,
  status = 145,
  feature,
  loaded = {},
  cacheStatus = null,
  refused,
  table = 'ServiceAssignment',
  ...rest
}: Case): OpenRecord {
  // This must happen while the test runs, as the rows are built before the first test starts. A
  // case without a feature empties the list, so nothing stays on from elsewhere.
  features.list = feature ? [{ FeatureID: feature, Enabled: true } as Feature] : [];
  // The rest of the case is spread last and replaces whole properties. A case with its own summary
  // therefore loses the default status of 145 and has to repeat statusInNumeric if it needs one,
  // while route and view are merged with their defaults.
  return {
    route: { mainTableId: TableIDs.ServiceAssignment, primaryKey: 'KEY', ...route },
    table,
    view: { areFieldsReadOnly: false, hasNotebookField: false, isLoaded: true, ...view },
    isEditMode: false,
    isOnline: true,
    loaded,
    current: loaded,
    changes: {},
    cacheStatus,
    standing: standingOf({ status: cacheStatus, entityName: table, entityMap: loaded }, refused),
    place: { table: undefined, cacheStatus: null, stored: null, screen: {}, entries: [null] },
    summary: { statusInNumeric: status },
    ...rest,
  };
}
/**
 * The route comes after the spread so that a case can add to it without losing the row link. An
 * explicit undefined counts too: "new material" removes the default primary key 'KEY' that way.
 */
const line = (rowLink: string, ServiceLine: EntityRecord, more: Case = {}): Case => ({
  table: 'ServiceLine',
  loaded: { ServiceLine },
  ...more,
  route: { rowLink, ...more.route },
});
/**
 * The table stays ServiceAssignment: the order is only loaded beside the assignment, and the
 * header is still that of the assignment.
 */
const order = (ServiceOrderHead: EntityRecord, more: Case): Case => ({
  loaded: { ServiceOrderHead },
  ...more,
});
const edited = { isEditMode: true };
/**
 * Its fields are read-only, so edit is missing from the expected buttons. The constant assertion
 * keeps 'material' a literal, as the type of the list demands.
 */
const materialTab = { view: { list: 'material', areFieldsReadOnly: true } } as const;
/**
 * Being offline takes upload out of these rows, which leaves edit as the button that the cases
 * differ in. "Another tab of it" replaces the view with an empty one, so the number field is gone
 * and edit comes back.
 */
const orderNumber = {
  view: { hasOrderNumberField: true },
  feature: 'UpdateCustomerOrderNumberForDispatchedWO',
  isOnline: false,
};
/**
 * With the feature on, the status decides: 30 still shows delete, 90 shows nothing.
 */
const cost = (MiscCostStatus: number): Case => ({
  table: 'ServiceMiscCostLine',
  route: { rowLink: 'Expense' },
  loaded: { ServiceMiscCostLine: { MiscCostStatus } },
  feature: 'UseTkw402MiForMiscCost',
});
/**
 * Only status 10 together with UseFullEquipmentView takes edit away. Status 10 without the feature
 * and status 20 with it both keep the button.
 */
const metersOf = (Status: number, feature?: string): Case => ({
  view: { editableListRowLink: 'EquipmentMeterReading' },
  loaded: { Equipment: { Status } },
  feature,
});

afterEach(() => {
  // The feature list belongs to an imported module and would otherwise outlive the case that set
  // it.
  features.list = [];
  localStorage.clear();
});

// An empty string means that the header has no button at all. Since the names are compared as one
// string, a changed order fails as well as a missing button.
test.each<[string, Case, string]>([
  ['an assignment', {}, 'upload documents edit more'],
  ['offline', { isOnline: false }, 'documents edit more'],
  ['while edited', edited, ''],
  ['a read-only tab', { view: { areFieldsReadOnly: true } }, 'upload documents more'],
  ['approved work', { status: 190 }, 'more'],
  ['meters of approved work', { status: 190, view: { list: 'equipmentMeter' } }, 'upload edit more'],
  ['meters of preliminary equipment', metersOf(10), 'upload documents edit more'],
  ['the same in the full view', metersOf(10, 'UseFullEquipmentView'), 'upload documents more'],
  ['other meters in the full view', metersOf(20, 'UseFullEquipmentView'), 'upload documents edit more'],
  [
    'a printed report',
    { loaded: { ServiceAssignment: { ServiceReportStatus: '30' } } },
    'upload documents more',
  ],
  ['a batch', { route: { rowLink: 'MultipleServiceErrorReportUpdate' } }, 'edit'],
  ['warranty not checked', order({ WarrantyCheck: '0' }, materialTab), 'upload warranty documents more'],
  ['warranty unknown', order({ WarrantyCheck: null }, materialTab), 'upload documents more'],
  [
    'editable rows',
    { view: { areFieldsReadOnly: true, editableListRowLink: '' } },
    'upload documents edit more',
  ],
  [
    'material rows after a reset',
    { status: 200, view: { editableListRowLink: 'Material' } },
    'upload documents more',
  ],
  [
    'a dispatched order',
    order({ ReferenceOrderNumber: '7', CustomerOrderNumber: 'A' }, orderNumber),
    'documents more',
  ],
  [
    'another tab of it',
    order({ ReferenceOrderNumber: '7' }, { ...orderNumber, view: {} }),
    'documents edit more',
  ],
  [
    'a contract order',
    order({ AgreementHeaderID: 'A', ReferenceOrderCategory: '7' }, orderNumber),
    'documents edit more',
  ],
  [
    'a refused order without its number',
    {
      loaded: { ServiceOrderHead: {}, ServiceAssignment: {}, ServiceAssignmentElement: {} },
      summary: { requestStatus: '4' },
    },
    'upload documents delete edit more',
  ],
  ['material being edited', line('Material', { LineStatus: 10 }, edited), 'delete'],
  ['new material', line('Material', {}, { ...edited, route: { primaryKey: undefined } }), ''],
  ['material not allocated', line('Material', { LineStatus: 60 }), 'delete'],
  ['material allocated since', line('Material', { LineStatus: 60 }, { latestLineStatus: 70 }), ''],
  ['material after a reset', line('Material', { LineStatus: 10 }, { ...edited, status: 200 }), ''],
  [
    'definite material after a reset',
    line('Material', { LineStatus: 20 }, { ...edited, status: 200 }),
    'delete',
  ],
  ['a refused line', line('Material', {}, { ...edited, refused: [{ id: 'REQUEST' }] }), 'delete ignoreError'],
  ['sent labour', line('Labor', {}, edited), ''],
  ['unsent labour', line('Labor', { LineStatus: 90 }, { ...edited, cacheStatus: 'CACHED_NEW' }), 'delete'],
  [
    'an expense without a number',
    line(
      'Expense',
      { ServiceLineNumber: 0 },
      { cacheStatus: 'NO_ENTITY_STATUS', feature: 'MiscCostReporting' },
    ),
    '',
  ],
  [
    'a cost left over',
    line('Expense', { MiscCostStatus: 10 }, { status: 190, feature: 'FlagMiscCostsStatus10And20AsPending' }),
    'delete',
  ],
  ['a submitted cost', cost(30), 'delete'],
  ['an invoiced cost', cost(90), ''],
  ['a transaction', line('Material', {}, { ...edited, route: { isFromTransaction: true } }), ''],
  [
    'one that can be cancelled',
    line('Labor', {}, { route: { isFromTransaction: true }, canCancelTransaction: true }),
    'delete',
  ],
  ['an unsent opportunity', { table: 'Opportunity', cacheStatus: 'CACHED' }, 'delete'],
])('buttons: %s', (_, given, buttons) => {
  expect(headerButtons(recordOf(given)).join(' ')).toBe(buttons);
});

/**
 * Used with two statuses: at 144 the menu has no ConfirmSignOff to use yet, at the default 145 it
 * has.
 */
const several = { feature: 'HandlingMultipleSignatures' };
/**
 * These entries come and go together in the rows below; the offline case expects none of them.
 */
const FILES = 'CaptureImage CaptureVideo AttachFile';

test.each<[string, Case, string]>([
  ['at work', {}, `CreateNewAssignment ${FILES} PrintDocument`],
  ['offline', { isOnline: false }, 'CreateNewAssignment PrintDocument'],
  [
    'finished',
    { status: 189 },
    `CreateNewAssignment ConfirmSignOff ConfirmTechSignOff ${FILES} PrintDocument`,
  ],
  [
    'on the way back, from where the approval may still be given',
    { status: statusList.TravelBackStopped },
    `CreateNewAssignment ConfirmSignOff ConfirmTechSignOff ${FILES} PrintDocument`,
  ],
  ['approved', { status: 190 }, 'PrintDocument'],
  ['approved without a report', { status: 190, loaded: {} }, ''],
  [
    'several signatures, on arrival',
    { ...several, status: 144 },
    `CreateNewAssignment ${FILES} PrintDocument`,
  ],
  ['several signatures, at work', several, `CreateNewAssignment ConfirmSignOff ${FILES} PrintDocument`],
  [
    'on a position',
    {
      feature: 'DispatchPositionBasedServicesInVokl',
      summary: { statusInNumeric: 145, Service_ServiceCategory: '4' },
    },
    `${FILES} PrintDocument`,
  ],
  [
    'on an equipment',
    {
      feature: 'DispatchEquipmentBasedServicesInVokl',
      summary: { statusInNumeric: 145, Service_ServiceCategory: '3' },
    },
    `${FILES} PrintDocument`,
  ],
  ['of an order without a number', { feature: 'RemoveCreateOperation' }, `${FILES} PrintDocument`],
  ...['3', '4'].map((Service_ServiceCategory): [string, Case, string] => [
    `category ${Service_ServiceCategory} without its feature`,
    { summary: { statusInNumeric: 145, Service_ServiceCategory } },
    `CreateNewAssignment ${FILES} PrintDocument`,
  ]),
])('usable entries of the menu: %s', (_, given, entries) => {
  // The signature setting and the status flow are saved for each case anew, because afterEach
  // clears the local storage.
  StatusFlowLocalStorage.saveCustomerSignatureMultipleEnabledStorage(true);
  StatusFlowLocalStorage.saveStatusListStorage(statusList);
  StatusFlowLocalStorage.saveStatusFlowStorage(statusFlow as StatusFlow);
  // The case is spread after this default, so "approved without a report" can replace it with an
  // empty object, and PrintDocument is then no longer usable.
  const loaded = { ServiceAssignment: { ServiceReportStatus: 20 } };
  const menu = optionsMenu(recordOf({ loaded, ...given }));
  const usable = menu.filter(({ disabled }) => !disabled);
  // An entry that cannot be used must say why. Comparing with an empty list, and not a count,
  // makes a failure print the entries that lack a reason.
  expect(menu.filter(({ disabled, whyDisabled }) => disabled && !whyDisabled)).toEqual([]);
  // Cuts the prefix up to the last underscore of the leading word, so 'Button_CreateNewAssignment'
  // is compared as 'CreateNewAssignment'.
  expect(usable.map(({ label }) => label.replace(/^\w+_/, '')).join(' ')).toBe(entries);
});

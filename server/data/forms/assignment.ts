/*
 * Defines the form of an assignment, which serves both for reporting on existing work and for
 * entering new work. Field lists for the order, the machine and the operation are built once and
 * reused in the correction tab and the quick entry tab. Triggers that run on load then hide the
 * sections that do not fit, judged by InternalStatus and by whether numbers have been given.
 * withBatchTabs adds the tab IDs and the batch triggers before everything is joined in the
 * exported form.
 */
import { DialogGroupIDs } from 'tavrin-common/common/constants/ids';
import {
  choice,
  date,
  dateTime,
  decimalNumber,
  longText,
  mandatory,
  notebook,
  onlineBrowse,
  picked,
  readOnly,
  text,
} from '../../forms/fields';
import type { Attributes, Condition, Field, Form, Trigger } from '../../forms/formXml';
import { fromUser, onlyWhile } from '../../forms/rules';
import { codeGroups } from '../codes';
import { other } from '../keys';
import { openOrders } from '../lists/openOrders';
import { workCenter } from '../services';
import { CUSTOMERS } from './baseData';
import { withBatchTabs } from './batchTabs';
import { listTabs } from './listTabs';

/**
 * Used twice for the branch field: as the list to pick from, and by fromUser together with the
 * user's FacilityID. Both have to describe the same table.
 */
const facilities = { Tbl: 'Facility', Col: ['Facility.GlobalFacilityID', 'Facility.Name'] };

/** The customer's order number, with its feature on or off. Without the feature no request would carry a change of it. */
const orderNumber = (isFeatureOn: boolean, attributes: Attributes): Field => ({
  ...text('ServiceOrderHead.CustomerOrderNumber', 'Customer order number', attributes),
  // The form holds two fields for this column, and exactly one passes. With the feature on, the
  // editable one compares true with true and stays, while the read-only one compares true with
  // false and goes; with it off, the reverse happens.
  isThere: (isOn) => isOn('UpdateCustomerOrderNumberForDispatchedWO') === isFeatureOn,
});

/** A machine by its number, what it is, and whose: each customer has a "P-7". Not every customer has an agreement, or a contact. */
const machineOf = (more: object): Field =>
  picked(
    'ServiceAssignment.EquipmentID',
    'Equipment',
    {
      Tbl: ['Equipment', 'EquipmentAccount', 'Account', 'AgreementHeader', 'Contact'],
      Col: ['Equipment.SerialNumber', 'Equipment.ModelDescription', 'Account.Name1'],
      Pk: 'Equipment.PrimaryKey',
      OrderBy: 'Equipment.SerialNumber',
      Join: [
        ['PrimaryKey', 'EquipmentID'],
        ['AccountID', 'PrimaryKey'],
        ['PrimaryKey', 'AccountID'],
        ['AccountID', 'AccountID'],
      ],
      JoinType: ['Join', 'Join', 'LeftJoin', 'LeftJoin'],
      barcodeEnabled: true,
      ...more,
    },
    mandatory,
  );
/** The services that can be picked are those of the machine's model. Its work centre gives the safety check. */
const OF_MACHINE = [
  'Equipment.ProductID=ServiceAssignment.EquipmentProductID',
  'Equipment.ProductNo=ServiceAssignment.EquipmentNumber',
  'Equipment.SerialNumber=ServiceAssignment.EquipmentSerialNumber',
  'Equipment.ProductNo=ServiceAssignment.ItemCausingFailureProductNo',
  'Equipment.SerialNumber=ServiceAssignment.ItemCausingFailureSerialNumber',
  `${workCenter}=ServiceAssignment.ServiceCenterID`,
];
/**
 * Each entry reads "source=target" and copies a value of the chosen machine's row into the order.
 * The sources must be among the tables that machineOf joins. The map spells out five address
 * pairs, such as Account.City=ServiceOrderHeadAddress.City, and works only while both tables use
 * the same column names. Agreement and contact come from left joins, so a customer without them
 * can still be chosen.
 */
const OF_CUSTOMER = [
  'EquipmentAccount.AccountID=ServiceOrderHead.AccountID',
  'AgreementHeader.PrimaryKey=ServiceOrderHead.AgreementHeaderID',
  'Contact.PrimaryKey=ServiceOrderHead.ContactID',
  ...['Address', 'ZipCode', 'City', 'State', 'CountryCODE'].map(
    (column) => `Account.${column}=ServiceOrderHeadAddress.${column}`,
  ),
];
/**
 * Read-only because it is not typed here: in a new order the machine's SetVal writes this column,
 * and machineOfOrder uses its value as a filter.
 */
const customer = picked('ServiceOrderHead.AccountID', 'Customer', CUSTOMERS, readOnly);

/** An operation is done on a machine of its order's customer. */
const machineOfOrder = machineOf({
  SetVal: OF_MACHINE,
  Ftr: 'EquipmentAccount.AccountID=ServiceOrderHead.AccountID',
});
/** What the technician enters of a new order. Its customer is the one whose machine is chosen. */
const wantedOrder: readonly Field[] = [
  machineOf({ SetVal: [...OF_MACHINE, ...OF_CUSTOMER] }),
  customer,
  date('ServiceOrderHead.ErrorReportDATE', 'Reported on'),
  picked('ServiceOrderHead.FacilityID', 'Branch', facilities, fromUser('FacilityID', facilities)),
];
/**
 * The join with ServiceFacility yields a row for each facility that offers a service, so without
 * RemoveDuplicate a service could be listed several times.
 */
const wantedOperation: readonly Field[] = [
  picked(
    'ServiceAssignment.ServiceID',
    'Service',
    {
      Tbl: ['Service', 'ServiceFacility'],
      Col: ['Service.Service', 'Service.Description'],
      Pk: 'Service.PrimaryKey',
      Join: [['PrimaryKey', 'ServiceID']],
      RemoveDuplicate: 1,
    },
    mandatory,
  ),
  longText('ServiceAssignment.Description', 'Description', mandatory),
  dateTime('ServiceAssignment.AssignmentPlannedStartDATE', 'Planned start', mandatory),
];

/**
 * Works on load only, so a value that changes while the form is open does not hide or show
 * anything through it. The id must be one given explicitly to a group or section of this form.
 */
const hiddenWhen = (type: 'group' | 'section', id: string, ...when: readonly Condition[]): Trigger => ({
  event: 'onload',
  when,
  set: [{ type, id, action: 'hide' }],
});
/** What is made, by the `InternalStatus` of its assignment. */
const isMade = (status: 0 | 3 | 20, operator = 'equal'): Condition => ({
  column: 'ServiceAssignment.InternalStatus',
  operator,
  value: String(status),
});
/**
 * Fixed IDs let the triggers find these sections. withBatchTabs numbers tabs without an ID from
 * 2500 by position, so the service report, third in the list, gets other(2502). The form has to
 * stay below 51 tabs, or that numbering would run into 2550.
 */
const [OPERATION, ORDER, REQUEST] = [other(2550), other(2553), other(2554)];

/** The machine of another customer goes once an order is picked. In a new order the customer follows the machine. */
const machineFollowsOrder: Trigger = {
  event: 'onchanged',
  when: [{ column: 'ServiceOrderHead.AccountID', operator: 'isnotnull' }, isMade(0)],
  set: [{ type: 'column', name: 'ServiceAssignment.EquipmentID', action: 'clearvalue' }],
};

/** What the office has not numbered can still be corrected: an operation, and with its first one a new order. */
const [CORRECTION, ORDER_CORRECTION, MACHINE_CORRECTION] = [other(2551), other(2552), other(2555)];
/**
 * Empty until the order has been numbered, which is why the triggers below test it to tell an
 * order that can still be corrected from one that cannot.
 */
const ORDER_NUMBER = 'ServiceOrderHead.OrderNumber';
/** An order that was made on the device may have no number yet. */
const untilOrderIsChosen = onlyWhile('Mandatory', ['ServiceAssignment.ServiceOrderHeadID', '==', null]);

/**
 * The first three leave one section of the quick entry tab for each way of making work: status 0
 * keeps the operation, 20 the new order, 3 the request. With 3, for example, the first two
 * sections go and the request stays. The correction tab disappears once the assignment has a
 * number. Its order section has two separate triggers, since either a numbered order or status 0
 * is reason enough to hide it, whereas the machine section lists both of its conditions in one
 * trigger.
 */
const newWorkTriggers: readonly Trigger[] = [
  hiddenWhen('section', OPERATION, isMade(0, 'notequal')),
  hiddenWhen('section', ORDER, isMade(20, 'notequal')),
  hiddenWhen('section', REQUEST, isMade(3, 'notequal')),
  machineFollowsOrder,
  hiddenWhen('group', CORRECTION, {
    column: 'ServiceAssignment.ServiceAssignmentNumber',
    operator: 'isnotnull',
  }),
  hiddenWhen('section', ORDER_CORRECTION, { column: ORDER_NUMBER, operator: 'isnotnull' }),
  hiddenWhen('section', ORDER_CORRECTION, isMade(0)),
  hiddenWhen(
    'section',
    MACHINE_CORRECTION,
    { column: ORDER_NUMBER, operator: 'isnull' },
    isMade(0, 'notequal'),
  ),
];

/**
 * All tabs go through this call, as a batch has to hide every tab but one. That one is found by
 * its title: if 'Service report' were renamed here alone, status 4 would hide all the tabs. The
 * wanted fields occur in several sections on purpose of the triggers above, which decide which
 * section is seen. The result type makes triggers optional, hence the default.
 */
const { groups, triggers = [] } = withBatchTabs([
  {
    id: CORRECTION,
    title: 'New work',
    sections: [
      { id: ORDER_CORRECTION, title: 'Work order', fields: wantedOrder },
      { id: MACHINE_CORRECTION, title: 'Machine', fields: [machineOfOrder] },
      { title: 'Work', fields: wantedOperation },
    ],
  },
  {
    id: DialogGroupIDs.DETAILS,
    title: 'Details',
    sections: [
      {
        title: 'Work order',
        fields: [
          text('ServiceOrderHead.OrderNumber', 'Work order', readOnly),
          text('ServiceAssignment.ServiceAssignmentNumber', 'Operation', readOnly),
          text('ServiceAssignment.Description', 'Description', readOnly),
          text('Service.Description', 'Service', readOnly),
          orderNumber(true, { length: 20, uppercaseonly: 1 }),
          orderNumber(false, readOnly),
          text('ServiceOrderHeadAddress.Address', 'Address', readOnly),
        ],
      },
      {
        title: 'Planned',
        fields: [
          dateTime('ServiceAssignment.AssignmentPlannedStartDATE', 'Planned start', readOnly),
          dateTime('ServiceAssignment.AssignmentPlannedFinishDATE', 'Planned finish', readOnly),
          decimalNumber('ServiceAssignment.PlannedCompletionTime', 'Planned hours', readOnly),
        ],
      },
    ],
  },
  {
    title: 'Service report',
    sections: [
      {
        title: 'What was found',
        fields: [
          choice('ServiceAssignment.ServiceErrorSymptomCODE', 'Symptom', codeGroups.symptom, mandatory),
          longText('ServiceAssignment.ServiceErrorSymptomText', 'Symptom in words'),
          choice('ServiceAssignment.ServiceErrorCauseCODE', 'Cause', codeGroups.cause),
          longText('ServiceAssignment.ServiceErrorCauseText', 'Cause in words'),
          text('ServiceAssignment.ItemCausingFailureProductNo', 'Machine or part concerned'),
          text('ServiceAssignment.ItemCausingFailureSerialNumber', 'Its number'),
        ],
      },
      {
        title: 'What was done',
        fields: [
          choice('ServiceAssignment.ServiceActionCODE', 'Action', codeGroups.action, mandatory),
          dateTime('ServiceAssignment.EquipmentBreakdownDATE', 'Broke down on'),
          dateTime('ServiceAssignment.EquipmentReadyDATE', 'Work done on', mandatory),
          dateTime('ServiceAssignment.EquipmentOperationalDATE', 'Back in use since'),
          notebook('ServiceRepairNotebook.TextData', 'Repair notes', mandatory),
        ],
      },
    ],
  },
  ...listTabs,
  {
    title: 'What is to be done',
    isQuickEntry: true,
    sections: [
      {
        id: OPERATION,
        title: 'More work on an open order',
        fields: [
          text(ORDER_NUMBER, 'Work order', { ...readOnly, ...untilOrderIsChosen }),
          onlineBrowse('OpenOrders', 'Open work orders', openOrders, { Lbl: 'Label_OpenWorkOrders' }),
          customer,
          machineOfOrder,
        ],
      },
      { id: ORDER, title: 'A new order, which you work on yourself', fields: wantedOrder },
      { id: REQUEST, title: 'A request, which the office may give to a colleague', fields: wantedOrder },
      { title: 'Work', fields: wantedOperation },
    ],
  },
]);

/**
 * A column shown directly in a field needs its table here, as main or sub-table; the tests check
 * this. Tables used only inside a picker, such as Facility or Account, need no entry. The notebook
 * table also serves the batch trigger that makes repair notes mandatory.
 */
export const assignmentForm: Form = {
  name: 'Job',
  mainTable: 'ServiceAssignment',
  subTables: [
    'ServiceAssignmentElement',
    'ServiceOrderHead',
    'ServiceOrderHeadAddress',
    'ServiceRepairNotebook',
    'Service',
    'Product',
    'Equipment',
  ],
  groups,
  triggers: [...triggers, ...newWorkTriggers],
};

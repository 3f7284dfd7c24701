import { DialogGroupIDs } from 'tavrin-common/common/constants/ids';
import {
  checkBox,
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
import type { Attributes, Field, Form, Trigger } from '../../forms/formXml';
import { fromUser } from '../../forms/rules';
import { codeGroups } from '../codes';
import { other } from '../keys';
import { openOrders } from '../lists/openOrders';
import { withBatchTabs } from './batchTabs';
import { listTabs } from './listTabs';

const facilities = { Tbl: 'Facility', Col: ['Facility.GlobalFacilityID', 'Facility.Name'] };

/** The customer's order number, with its feature on or off. Without the feature no request would carry a change of it. */
const orderNumber = (isFeatureOn: boolean, attributes: Attributes): Field => ({
  ...text('ServiceOrderHead.CustomerOrderNumber', 'Customer order number', attributes),
  isThere: (isOn) => isOn('UpdateCustomerOrderNumberForDispatchedWO') === isFeatureOn,
});

/** The order that a new operation is added to. New orders and requests have none, and a higher `InternalStatus`. */
const ORDER_OF_OPERATION = other(2550);
const hiddenForNewOrders: Trigger = {
  event: 'onload',
  when: { column: 'ServiceAssignment.InternalStatus', operator: 'greaterthan', value: '0' },
  set: [{ type: 'section', id: ORDER_OF_OPERATION, action: 'hide' }],
};

/** What the technician enters of new work. */
const wantedWork: readonly Field[] = [
  picked(
    'ServiceOrderHead.AccountID',
    'Customer',
    {
      Tbl: 'Account',
      Col: ['Account.Name1', 'Account.AccountNumber'],
      Pk: 'Account.PrimaryKey',
      OrderBy: 'Account.Name1',
    },
    mandatory,
  ),
  // The services that can be picked are those of its model.
  picked(
    'ServiceAssignment.EquipmentID',
    'Equipment',
    {
      Tbl: 'Equipment',
      Col: ['Equipment.SerialNumber', 'Equipment.ModelDescription'],
      Pk: 'Equipment.PrimaryKey',
      OrderBy: 'Equipment.SerialNumber',
      SetVal: 'Equipment.ProductID=ServiceAssignment.EquipmentProductID',
      barcodeEnabled: true,
    },
    mandatory,
  ),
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
  date('ServiceOrderHead.ErrorReportDATE', 'Reported on'),
  picked('ServiceOrderHead.FacilityID', 'Facility', facilities, fromUser('FacilityID', facilities)),
];
/** What the office has not numbered can still be corrected: an operation, and apart from it its order. */
const CORRECTION = other(2551);
const ORDER_CORRECTION = other(2552);
const hiddenOnceNumbered: readonly Trigger[] = [
  {
    event: 'onload',
    when: { column: 'ServiceAssignment.ServiceAssignmentNumber', operator: 'isnotnull' },
    set: [{ type: 'group', id: CORRECTION, action: 'hide' }],
  },
  {
    event: 'onload',
    when: { column: 'ServiceOrderHead.OrderNumber', operator: 'isnotnull' },
    set: [{ type: 'section', id: ORDER_CORRECTION, action: 'hide' }],
  },
];
const isOfOrder = ({ name }: Field): boolean => name.startsWith('ServiceOrderHead.');

const { groups, triggers = [] } = withBatchTabs([
  {
    id: CORRECTION,
    title: 'New work',
    sections: [
      { id: ORDER_CORRECTION, title: 'Work order', fields: wantedWork.filter(isOfOrder) },
      { title: 'Operation', fields: wantedWork.filter((field) => !isOfOrder(field)) },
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
          text('Service.Service', 'Service', readOnly),
          orderNumber(true, { length: 20, uppercaseonly: 1 }),
          orderNumber(false, readOnly),
          choice(
            'ServiceOrderHead.ReferenceOrderCategory',
            'Order category',
            codeGroups.referenceCategory,
            readOnly,
          ),
          text('ServiceOrderHeadAddress.Address', 'Address', readOnly),
          checkBox('Service.WarrantyCheck', 'Parts are checked for warranty', readOnly),
        ],
      },
      {
        title: 'Planned',
        fields: [
          dateTime('ServiceAssignment.AssignmentPlannedStartDATE', 'Planned start', readOnly),
          dateTime('ServiceAssignment.AssignmentPlannedFinishDATE', 'Planned finish', readOnly),
          dateTime('ServiceAssignment.RequestedStartDATE', 'Requested start', readOnly),
          dateTime('ServiceAssignment.RequestedFinishDATE', 'Requested finish', readOnly),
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
          text('ServiceAssignment.ItemCausingFailureProductNo', 'Faulty item'),
          text('ServiceAssignment.ItemCausingFailureSerialNumber', 'Its serial number'),
        ],
      },
      {
        title: 'What was done',
        fields: [
          choice('ServiceAssignment.ServiceActionCODE', 'Action', codeGroups.action, mandatory),
          longText('ServiceAssignment.ServiceActionText', 'Action in words'),
          dateTime('ServiceAssignment.EquipmentBreakdownDATE', 'Broke down on'),
          dateTime('ServiceAssignment.EquipmentReadyDATE', 'Repaired on', mandatory),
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
        id: ORDER_OF_OPERATION,
        title: 'Belongs to',
        fields: [
          text('ServiceOrderHead.OrderNumber', 'Work order', readOnly),
          onlineBrowse('OpenOrders', 'Open work orders', openOrders, { Lbl: 'Label_OpenWorkOrders' }),
        ],
      },
      {
        title: 'Work order',
        fields: wantedWork,
      },
    ],
  },
]);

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
  triggers: [...triggers, hiddenForNewOrders, ...hiddenOnceNumbered],
};

/*
 * Defines the technician's main list of work and the test for whose work an assignment is. isHis
 * needs a row joined with its ServiceAssignmentElement, because the user and one of the two
 * statuses it checks stand there; the list of open orders applies the same test to the assignments
 * of an order. Some hidden columns fill the parameters P0, P1, P2 and P4. The lists in the tabs
 * name P0, P1 and P2 in their `by`, so these columns have to stay even though nobody sees them.
 * The status checks compare without conversion: the text '99' would not count as 99.
 */
import { RowLinks } from 'tavrin-common/common/constants/screens';
import { StatusType } from 'tavrin-common/common/constants/statuses';
import type { JoinedRow } from '../../lists/JoinedRow';
import { allHidden, card, hidden, type ListDefinition, shown } from '../../lists/ListDefinition';
import type { StoredRecord } from '../../store/Table';
import { codeGroups } from '../codes';
import { filterGroup } from '../keys';

/** Work in one of these states is no longer the technician's. */
const gone: ReadonlySet<unknown> = new Set([
  StatusType.Rejected,
  StatusType.ToBeReasigned,
  StatusType.Cancelled,
]);

/**
 * Gives the rest of an address, to be spread into the columns right after the street: for
 * 'Account' these are the City, State and ZipCode of Account and then Account.CountryCODE. The
 * Address column itself is left to the caller, since it is visible for the order and the customer
 * but hidden for EquipmentLocation and AccountAddress. The country stands apart from the other
 * three because it alone needs a code group. The table must be named just as in the joined row, as
 * the name becomes the first half of each column name.
 */
const hiddenAddress = (table: string) => [
  ...allHidden(table, 'City State ZipCode'),
  hidden(`${table}.CountryCODE`, { codes: codeGroups.country }),
];

/** Whether the work of an assignment's row is the technician's. */
export const isHis = (row: JoinedRow, user: StoredRecord): boolean =>
  row.value('ServiceAssignmentElement.CRMUserID') === user.PrimaryKey &&
  row.value('ServiceAssignment.Status') !== 99 &&
  !gone.has(row.value('ServiceAssignmentElement.Status'));

/** One row for each assignment of the technician. The first columns also make the cards beside an open one. */
export const agenda: ListDefinition = {
  id: filterGroup(1),
  mainTable: 'ServiceAssignment',
  rowLink: RowLinks.serviceAssignment,
  only: isHis,
  orderBy: 'ServiceAssignment.AssignmentPlannedStartDATE',
  columns: [
    card(0, 'ServiceOrderHead.OrderNumber', 'Work order'),
    card(0, 'ServiceAssignment.ServiceAssignmentNumber', 'Operation'),
    shown('ServiceAssignmentElement.ElementNumber', 'Element'),
    card(1, 'ServiceAssignment.Description', 'Description'),
    card(2, 'ServiceAssignment.AssignmentPlannedStartDATE', 'Planned start'),
    hidden('ServiceAssignment.AssignmentPlannedFinishDATE'),
    card(6, 'ServiceAssignment.WarrantyIndicator', 'Warranty'),
    hidden('Service.Service'),
    card(4, 'ServiceOrderHeadAddress.Address', 'Address'),
    ...hiddenAddress('ServiceOrderHeadAddress'),
    shown('Account.AccountNumber', 'Customer number'),
    card(3, 'Account.Name1', 'Customer'),
    shown('Account.Address', 'Customer address'),
    ...hiddenAddress('Account'),
    shown('Contact.ContactIdentifier', 'Contact'),
    card(5, 'Contact.Phone', 'Phone'),
    shown('Product.ProductNo', 'Item number'),
    shown('ServiceAssignment.EquipmentSerialNumber', 'Our number'),
    hidden('ServiceAssignment.EquipmentNumber'),
    hidden('EquipmentLocation.Address'),
    ...hiddenAddress('EquipmentLocation'),
    hidden('AccountAddress.Address'),
    ...hiddenAddress('AccountAddress'),
    hidden('ServiceAssignment.ServiceAssignmentID', { fills: 'P0' }),
    ...allHidden(
      'ServiceAssignmentElement',
      'ServiceAssignmentElementID Status StatusChangeDATE NewVersion EmployeeNumber InspectionIdentity',
    ),
    ...allHidden('ServiceAssignment', 'Status NewVersion InternalAssignmentNumber'),
    hidden('ServiceAssignment.EquipmentID', { fills: 'P2' }),
    ...allHidden('ServiceAssignment', 'MainEquipmentID NumberOfTransactionErrors ServiceReportStatus'),
    hidden('ServiceAssignmentTime.UpdateDATE'),
    ...allHidden('ServiceOrderHead', 'ServiceOrderHeadID InternalOrderNumber Status InternalStatus'),
    hidden('ServiceOrderHead.AccountID', { fills: 'P1' }),
    ...allHidden(
      'ServiceOrderHead',
      'ContactID AgreementHeaderID ReferenceOrderNumber ReferenceOrderLineNumber ReferenceOrderCategory',
    ),
    ...allHidden('Account', 'AccountID'),
    ...allHidden('Equipment', 'EquipmentID'),
    hidden('Equipment.OriginIdentity', { fills: 'P4' }),
    ...allHidden('Service', 'ServiceID ServiceCategory'),
    ...allHidden('ModelSite', 'ModelSite Description'),
    ...allHidden('ModelSitePosition', 'Position'),
    ...allHidden('ServiceRepairNotebook', 'Status TextData'),
    ...allHidden('ServiceAssignmentDocument', 'GUVIdentifier'),
    ...allHidden('sad', 'GUVIdentifier'),
    ...allHidden('ORREXRequestTable', 'ORREXRequestTableID RequestStatus'),
    ...allHidden('ORREXResponseTable', 'ResponseErrorMessage'),
    shown('Equipment.ModelDescription', 'Model'),
  ],
};

import { expect, test } from 'vitest';
import { TableIDs } from '../common/constants';
import type { CrmUser } from '../common/records/session';
import { InternalOrderNumberLocalStorage } from '../common/storage/InternalOrderNumberLocalStorage';
import { ServiceAssignmentDefaultValues } from './ServiceAssignmentDefaultValues';

const user = { PrimaryKey: 'MARA', FacilityID: 'NORTH', EmployeeNumber: '1007' } as CrmUser;
const template = [
  { TableID: TableIDs.ServiceAssignment.toLowerCase(), Value: { ServiceOrderHeadID: 'NEW' } },
  { TableID: TableIDs.ServiceAssignmentElement, Value: {} },
  { TableID: TableIDs.ServiceOrderHead, Value: {} },
];
const selected = { orderHeadId: 'SELECTED', ServiceAssignment_EquipmentID: 'PUMP' };
const valuesOf = (mode: string, open = {}) =>
  ServiceAssignmentDefaultValues.setupDefaultValue(template, mode, user, selected, open).map(
    ({ Value }) => Value,
  );

test('each new order is the technician’s own and takes the next number', () => {
  InternalOrderNumberLocalStorage.saveLastInternalOrderNumberStorage('0100700041');
  expect(valuesOf('CreateWorkOrder')).toMatchObject([
    { ServiceOrderHeadID: 'NEW', AssignmentPlannedStartDATE: expect.any(Number) },
    { CRMUserID: 'MARA', Status: 140 },
    { FacilityID: 'NORTH', InternalOrderNumber: '0100700042' },
  ]);
  expect(valuesOf('CreateWorkRequest')[2]?.InternalOrderNumber).toBe('0100700043');
});

test('an added operation joins the open assignment, or else the selected one', () => {
  const open = {
    ServiceAssignment: { PrimaryKey: 'OLD', ServiceOrderHeadID: 'OPEN', ServiceCenterID: 'SHOP' },
  };
  const [added] = valuesOf('CreateAssignmentFromDetail', open);
  expect(added).toMatchObject({ ServiceOrderHeadID: 'OPEN', ServiceCenterID: 'SHOP', EquipmentID: 'PUMP' });
  expect(added).not.toHaveProperty('PrimaryKey');
  expect(valuesOf('CreateAssignment')[0]).toMatchObject({
    ServiceOrderHeadID: 'SELECTED',
    EquipmentID: 'PUMP',
  });
});

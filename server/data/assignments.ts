/*
 * Builds the demo's orders, their addresses, and the assignments and elements of its technicians.
 * Two hand-written lists feed it: orders, and visits that name their order by number. Each visit
 * becomes one ServiceAssignment and one ServiceAssignmentElement, whose keys both come from its n,
 * so the two always fit together. Defaults are written first and the overrides of an entry last.
 * Times are relative, worked out through the at and ago that are passed in.
 */
import { OperationStatus, StatusType } from 'tavrin-common/common/constants/statuses';
import type { Fields, StoredRecord } from '../store/Table';
import { addressOf } from './customers';
import { account, agreement, assignment, code, contact, element, order, other } from './keys';
import { labelsOf, machines } from './machines';
import { jonas, mainFacility, mara } from './people';
import { statusTimes } from './reports';
import type { Ago, At, Tables } from './rows';
import { services, workCenter } from './services';

/**
 * The head holds columns of ServiceOrderHead that differ from the defaults in orderRecords.
 */
interface Order {
  readonly number: string;
  readonly customer: number;
  readonly head?: Fields;
}
/**
 * The position in this list makes the key: the first entry is order(1), the last order(14). Add
 * new orders at the end, as 0004000101 was; one put in between would shift the keys of all that
 * follow.
 */
const orders: readonly Order[] = [
  { number: '0003900077', customer: 1, head: { Status: 90 } },
  { number: '0004000090', customer: 2 },
  { number: '0004000102', customer: 1 },
  { number: '0004000103', customer: 1 },
  { number: '0004000104', customer: 2 },
  { number: '0004000105', customer: 1 },
  { number: '0004000106', customer: 1 },
  { number: '0004000107', customer: 3 },
  { number: '0004000108', customer: 2, head: { ReferenceOrderCategory: 6 } },
  { number: '0004000109', customer: 2 },
  { number: '0004000110', customer: 1 },
  { number: '0004000111', customer: 1 },
  { number: '0004000112', customer: 1, head: { Status: 81 } },
  { number: '0004000101', customer: 1 },
];

/**
 * Head and address are built from the same index, which keeps them linked: the third order has the
 * key order(3), and its address has other(1000 + 2). Customer 3 has neither contact nor agreement,
 * so both are null there. The customer's own reference swaps the first digit for a 7: 0004000102
 * becomes 7004000102. As head is spread last, a Status of 90 replaces the usual 20.
 */
const orderRecords = (at: At): Tables => ({
  ServiceOrderHead: orders.map(({ number, customer, head }, index) => ({
    PrimaryKey: order(index + 1),
    OrderNumber: number,
    Status: 20,
    InternalStatus: 20,
    AccountID: account(customer),
    ContactID: customer === 3 ? null : contact(customer),
    AgreementHeaderID: customer === 3 ? null : agreement(customer),
    ReferenceOrderCategory: 7,
    // The order of the customer that this one was made for.
    ReferenceOrderNumber: `7${number.slice(1)}`,
    ReferenceOrderLineNumber: '1',
    ErrorReportDATE: at(-7, '09:00'),
    FacilityID: mainFacility,
    ...head,
  })),
  ServiceOrderHeadAddress: orders.map(({ customer }, index) => ({
    PrimaryKey: other(1000 + index),
    ServiceOrderHeadID: order(index + 1),
    ...addressOf(customer),
  })),
});

interface Visit {
  /**
   * Makes the keys of both the assignment and its element, so it must be unique among the visits.
   * It need not follow the list: 90 and 91 come after 15.
   */
  readonly n: number;
  /** Order and operation number. */
  readonly work: string;
  /**
   * Shown as the assignment's Description.
   */
  readonly description: string;
  /**
   * The day counts from the demo's current day, so -1 is the day before and [3, '09:00'] is three
   * days ahead. The pair is spread into at as its two arguments.
   */
  readonly starts: readonly [day: number, time: string];
  /**
   * Planned length, where fractions are allowed. It also serves as the element's RunTime.
   */
  readonly hours: number;
  /**
   * The status of the element, that is, of the technician's work. The assignment has a Status of
   * its own, 60 unless the override below changes it.
   */
  readonly status: number;
  /**
   * A name from machines, which gives both the EquipmentID and the labels, so a misspelt one
   * doesn't compile.
   */
  readonly machine: keyof typeof machines;
  /**
   * Columns that replace or add to the defaults of assignmentOf; visit 11 sets its Status this
   * way.
   */
  readonly assignment?: Fields;
  /**
   * The same for elementOf. Visits 90 and 91 use it to hand the work to another technician, along
   * with the matching EmployeeNumber.
   */
  readonly element?: Fields;
}

/** The days of the demo technician. */
const visits: readonly Visit[] = [
  {
    n: 1,
    work: '0004000102-20',
    description: 'Change the oil of pump P-7',
    starts: [0, '08:00'],
    hours: 1,
    status: StatusType.TechAllocated,
    machine: 'pump',
  },
  {
    n: 2,
    work: '0004000102-10',
    description: 'Pump P-7 leaks at the shaft',
    starts: [0, '09:30'],
    hours: 1,
    status: StatusType.Assigned,
    machine: 'pump',
    assignment: { ServiceID: services.repair, ServiceErrorSymptomCODE: code(401) },
  },
  {
    n: 3,
    work: '0004000103-10',
    description: 'Yearly service of pump P-7',
    starts: [0, '11:00'],
    hours: 2,
    status: StatusType.WorkStarted,
    machine: 'pump',
  },
  {
    n: 4,
    work: '0004000104-10',
    description: 'Boiler B-2 loses pressure',
    starts: [0, '13:30'],
    hours: 1,
    status: StatusType.WorkCompleted,
    machine: 'boiler',
    assignment: { ServiceReportStatus: 5, ServiceID: services.repair },
  },
  {
    n: 5,
    work: '0004000104-20',
    description: 'Clean the burner of boiler B-2',
    starts: [0, '14:30'],
    hours: 0.5,
    status: StatusType.WorkCompleted,
    machine: 'boiler',
  },
  {
    n: 6,
    work: '0004000105-10',
    description: 'Calibrate the sensor of pump P-7',
    starts: [-1, '10:00'],
    hours: 1,
    status: StatusType.WorkApprovedByCustomer,
    machine: 'pump',
    assignment: { ServiceReportStatus: 20 },
  },
  {
    n: 7,
    work: '0004000106-10',
    description: 'Tighten the fixing of pump P-7',
    starts: [-1, '13:00'],
    hours: 1,
    status: StatusType.WorkApprovedByCustomer,
    machine: 'pump',
    assignment: { ServiceReportStatus: 20 },
  },
  {
    n: 8,
    work: '0004000107-10',
    description: 'Entrance door sticks',
    starts: [1, '08:00'],
    hours: 1.5,
    status: StatusType.Assigned,
    machine: 'door',
    assignment: { WarrantyIndicator: 1, ServiceID: services.repair },
  },
  {
    n: 9,
    work: '0004000108-10',
    description: 'Exchange parts of crane CR-2001',
    starts: [1, '10:00'],
    hours: 4,
    status: StatusType.Assigned,
    machine: 'crane',
    assignment: { MainEquipmentID: machines.crane, ServiceID: services.repair },
  },
  {
    n: 10,
    work: '0004000109-10',
    description: 'Boiler B-2: second look after repair',
    starts: [3, '09:00'],
    hours: 1,
    status: StatusType.Deferred,
    machine: 'boiler',
  },
  {
    n: 11,
    work: '0004000110-10',
    description: 'Move pump P-7',
    starts: [0, '15:00'],
    hours: 0.5,
    status: StatusType.Assigned,
    machine: 'pump',
    assignment: { Status: OperationStatus.CancelledNotification },
  },
  {
    n: 12,
    work: '0004000111-10',
    description: 'Check the valves around pump P-7',
    starts: [0, '15:30'],
    hours: 0.5,
    status: StatusType.Assigned,
    machine: 'pump',
    element: { NewVersion: 1 },
  },
  {
    n: 13,
    work: '0004000112-10',
    description: 'Clean the filter of pump P-7',
    starts: [-1, '16:00'],
    hours: 0.5,
    status: StatusType.WorkStarted,
    machine: 'pump',
  },
  {
    n: 14,
    work: '0004000101-10',
    description: 'Overhaul the pump station of line 3',
    starts: [3, '11:00'],
    hours: 2,
    status: StatusType.Assigned,
    machine: 'secondPump',
    assignment: { ServiceID: services.plant },
  },
  {
    n: 15,
    work: '0004000101-20',
    description: 'Check pump P-8',
    starts: [3, '13:30'],
    hours: 2,
    status: StatusType.Assigned,
    machine: 'secondPump',
    assignment: { ServiceID: services.machine, EquipmentNumber: 'P-8' },
  },
  {
    n: 90,
    work: '0004000090-10',
    description: 'Grease the rails of crane CR-2001',
    starts: [0, '10:00'],
    hours: 1,
    status: StatusType.Assigned,
    machine: 'crane',
    element: { CRMUserID: jonas, EmployeeNumber: '1008' },
  },
  {
    n: 91,
    work: '0003900077-10',
    description: 'Changed the seal of pump P-7',
    starts: [-380, '10:00'],
    hours: 2,
    status: StatusType.WorkApprovedByCustomer,
    machine: 'pump',
    assignment: {
      Status: OperationStatus.Finished,
      ServiceID: services.repair,
      ServiceErrorSymptomCODE: code(401),
      ServiceErrorCauseCODE: code(411),
      ServiceActionCODE: code(421),
      ItemCausingFailureProductNo: 'SEAL-12',
      ItemCausingFailureSerialNumber: null,
    },
    element: { CRMUserID: jonas, EmployeeNumber: '1008' },
  },
];

function assignmentOf(visit: Visit, at: At): StoredRecord {
  // '0004000102-10' splits into the order number and operation '10'. The number must be in orders:
  // it stands third there, so findIndex gives 2 and the key is order(3). A number that is missing
  // there would give -1 and thus order(0), a key that no order has, without any error.
  const [orderNumber, operation] = visit.work.split('-');
  // All planned times follow from this start in milliseconds. A visit of 0.5 hours ends 1800000
  // later, while the requested finish is a full day after the start, however short the work is.
  const start = at(...visit.starts);
  return {
    PrimaryKey: assignment(visit.n),
    ServiceOrderHeadID: order(orders.findIndex(({ number }) => number === orderNumber) + 1),
    ServiceAssignmentNumber: operation,
    Description: visit.description,
    Status: 60,
    AssignmentPlannedStartDATE: start,
    AssignmentPlannedFinishDATE: start + visit.hours * 3_600_000,
    RequestedStartDATE: start,
    RequestedFinishDATE: start + 86_400_000,
    PlannedCompletionTime: visit.hours,
    EquipmentID: machines[visit.machine],
    ...labelsOf(visit.machine),
    ServiceID: services.yearly,
    ServiceCenterID: workCenter,
    UpdateDATE: at(-2, '12:00'),
    ...visit.assignment,
  };
}

/**
 * The status change takes the time of the last row in times that belongs to this element. That is
 * the last by position and not by date, so the rows of one element must be listed in the order in
 * which they happened. An element without such rows falls back to its planned end, but no later
 * than at(0), so that work planned for the coming days doesn't claim a change still ahead.
 */
const elementOf = (visit: Visit, at: At, times: Tables[string]): StoredRecord => ({
  PrimaryKey: element(visit.n),
  ServiceAssignmentID: assignment(visit.n),
  ElementNumber: 1,
  ElementType: 1,
  Status: visit.status,
  StatusChangeDATE:
    times.findLast((time) => time.ServiceAssignmentElementID === element(visit.n))?.UpdateDATE ??
    Math.min(at(...visit.starts) + visit.hours * 3_600_000, at(0)),
  CRMUserID: mara,
  EmployeeNumber: '1007',
  RunTime: visit.hours,
  ...visit.element,
});

/**
 * The status times are only read here, to date the elements; their rows are not part of the
 * result.
 */
export const assignments = (at: At, ago: Ago): Tables => ({
  ...orderRecords(at),
  ServiceAssignment: visits.map((visit) => assignmentOf(visit, at)),
  ServiceAssignmentElement: visits.map((visit) => elementOf(visit, at, statusTimes(ago))),
});

/*
 * Builds the past service visits of one pump as demo rows, and the report of one of those visits.
 * serviceHistory makes the rows from the visits table, with times from the at function it is
 * given, while serviceReports keeps its report under a number made by referenceOf. Both sides go
 * through referenceOf, so the ReferenceOrderNumber of a row finds its report: '0003900077' gives
 * '7003900077' in either place. The map is built once on loading, the rows anew at each call.
 */
import { history } from './keys';
import { machines } from './machines';
import type { At } from './rows';

/**
 * Numbers and times are text here too, such as '0.5'. StringKey may be empty, as it is for 'Shaft
 * seal'.
 */
type Pair = Readonly<{ StringKey: string; Value: string }>;
/**
 * Service: ['ServiceHistory_Service', 'Repair'] becomes Service: { StringKey:
 * 'ServiceHistory_Service', Value: 'Repair' }. The property name has to tell the values apart,
 * because a StringKey can repeat: Meter1 to Meter4 share one.
 */
const labelled = (
  values: Readonly<Record<string, readonly [key: string, value: string]>>,
): Record<string, Pair> =>
  Object.fromEntries(
    Object.entries(values).map(([name, [StringKey, Value]]) => [name, { StringKey, Value }]),
  );

/** The order of the customer that a work order was made for. */
export const referenceOf = (orderNumber: string): string => `7${orderNumber.slice(1)}`;

/**
 * The rows come out in the order of these entries, oldest first. Order numbers stay text, as
 * referenceOf swaps their first character and a number would lose its leading zeros. '0003980412'
 * has no report, so looking up '7003980412' in serviceReports gives undefined. The notes arrays go
 * into the rows uncopied, and `as const` protects them only in the type checker.
 */
const visits = [
  {
    n: 1,
    days: -380,
    order: '0003900077',
    service: 'Repair',
    text: 'Changed the seal',
    hours: '2.0',
    meter: '4310',
    notes: ['Seal changed', 'Test run 20 minutes'],
  },
  {
    n: 2,
    days: -30,
    order: '0003980412',
    service: 'Yearly service',
    text: 'Yearly service',
    hours: '1.5',
    meter: '5200',
    notes: ['All in order'],
  },
] as const;

/** What was done on pump P-7 before. Its dates are shown as they stand here. */
export const serviceHistory = (at: At) =>
  visits.map(({ n, days, order, service, text, hours, meter, notes }) => {
    // The first ten characters of the ISO text are the day in UTC, as YYYY-MM-DD. toISOString
    // throws a RangeError if Date cannot read what at returned.
    const day = new Date(at(days, '10:00')).toISOString().slice(0, 10);
    // ActualStartDate repeats as text the '10:00' that at is given, so the two have to change
    // together.
    return {
      PrimaryKey: history(n),
      EquipmentID: machines.pump,
      OrderDATE: at(days, '10:00'),
      OrderNumber: order,
      OperationNumber: '10',
      MappedHistoryData: {
        ...labelled({
          WorkOrderNumber: ['ServiceHistory_WorkOrderNumber', order],
          ReferenceOrderCategory: ['ServiceHistory_ReferenceOrderCategory', '7'],
          ReferenceOrderNumber: ['ServiceHistory_ReferenceOrderNumber', referenceOf(order)],
          ReferenceOrderLineNumber: ['ServiceHistory_ReferenceOrderLineNumber', '1'],
          Service: ['ServiceHistory_Service', service],
          OrderType: ['ServiceHistory_OrderType', 'Service'],
          OperationDescription: ['ServiceHistory_OperationDescription', text],
          WorkCenter: ['ServiceHistory_WorkCenter', 'Field service'],
          TravelTime: ['ServiceHistory_TravelTime', '0.5'],
          LaborTime: ['ServiceHistory_LaborTime', hours],
          ActualStartDate: ['ServiceHistory_ActualStartDate', `${day} 10:00`],
          ActualFinishDate: ['ServiceHistory_ActualFinishDate', `${day} 12:00`],
          ReportingDate: ['ServiceHistory_ReportingDate', `${day} 12:00`],
          Responsible: ['ServiceHistory_Responsible', 'Jonas Berg'],
          TextLine1: ['ServiceHistory_TextLine1', ''],
          TextLine2: ['ServiceHistory_TextLine2', ''],
          Downtime: ['ServiceHistory_Downtime', '2'],
          Meter1: ['ServiceHistory_Meter', 'Operating hours'],
          Meter2: ['ServiceHistory_Meter', ''],
          Meter3: ['ServiceHistory_Meter', ''],
          Meter4: ['ServiceHistory_Meter', ''],
          MeterValue1: ['ServiceHistory_MeterValue', meter],
          MeterValue2: ['ServiceHistory_MeterValue', ''],
          MeterValue3: ['ServiceHistory_MeterValue', ''],
          MeterValue4: ['ServiceHistory_MeterValue', ''],
          Facility: ['ServiceHistory_Facility', 'Service centre north'],
          ProductStructureType: ['ServiceHistory_ProductStructureType', 'Maintenance'],
        }),
        OperationNotes: [{ TextBlock: 'Work done', TextLines: notes }],
      },
    };
  });

/** The service reports of these visits, by reference order. */
export const serviceReports: ReadonlyMap<string, Record<string, Pair>> = new Map([
  [
    referenceOf('0003900077'),
    labelled({
      ItemNumber: ['ServiceHistory_ItemNumber', 'PUMP-70'],
      ItemCausingFailureText1: ['ServiceHistory_ItemCausingFailure', 'SEAL-12'],
      ItemCausingFailureText2: ['', 'Shaft seal'],
      SerialNumber: ['ServiceHistory_SerialNumber', 'P-7'],
      BreakdownCause: ['ServiceHistory_BreakdownCause', 'Worn seal'],
      ServiceErrorSymptomCODE: ['ServiceHistory_Symptom', 'LEAK'],
      ServiceErrorSymptomText1: ['', 'Leak'],
      ServiceErrorSymptomText2: ['', ''],
      ServiceErrorCauseCODE: ['ServiceHistory_Cause', 'WEAR'],
      ServiceErrorCauseText1: ['', 'Wear'],
      ServiceErrorCauseText2: ['', ''],
      ServiceActionCODE: ['ServiceHistory_Action', 'CHANGED'],
      ServiceActionText1: ['', 'Part changed'],
      ServiceActionText2: ['', ''],
      Technician: ['ServiceHistory_Technician', 'Jonas Berg'],
      ServiceRepairNotebookID: ['', ''],
      ServiceRepairNotebookText1: ['ServiceHistory_RepairNotes', 'Seal changed'],
      ServiceRepairNotebookText2: ['', 'Test run 20 minutes'],
    }),
  ],
]);

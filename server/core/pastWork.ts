/*
 * Turns a past job into the two forms in which the app shows earlier work: an entry in a machine's
 * history, and a report of symptom, cause and action. Both gather values from the joined row and
 * from tables that refer to the job, and wrap most of them with field, so that each value travels
 * with the key of its label. Nothing is written to the store.
 */
import {
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  StatusType,
} from 'tavrin-common/common/constants/statuses';
import type { JoinedRow } from '../lists/JoinedRow';
import type { Store } from '../store/Store';
import type { Fields } from '../store/Table';
import { notesOf, workDone } from './workDone';

/** A value with the key of its label. */
const field = (label: string, value: unknown) => ({
  StringKey: label && `ServiceHistory_${label}`,
  Value: String(value ?? ''),
});
/** Fields of the history that say nothing to a technician. Without a label they are not shown. */
const UNUSED = [
  ...['ReferenceOrderCategory', 'ReferenceOrderNumber', 'ReferenceOrderLineNumber'],
  ...['OrderType', 'WorkCenter'],
] as const;
/**
 * The name of a value serves as its label: { Facility: 'North' } becomes { Facility: { StringKey:
 * 'ServiceHistory_Facility', Value: 'North' } }.
 */
const labelledByName = (values: Fields) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, field(name, value)]));

/**
 * The space between the names stays even if one of them is missing.
 */
const technicianOf = (job: JoinedRow): string =>
  ['FirstName', 'Surname'].map((name) => job.value(`CRMUser.${name}`)).join(' ');

/** "2030-05-06 12:00", which the app writes in its own way. */
const written = (time: unknown): string => new Date(Number(time)).toLocaleString('sv').slice(0, 16);

/** Time is reported in hours, or by its start and finish. */
const hoursOf = ({ LaborRunTimeHrs, TravelTimeHrs, ActualStartDATE, ActualFinishDATE }: Fields): number =>
  Number(LaborRunTimeHrs || TravelTimeHrs) ||
  (Number(ActualFinishDATE) - Number(ActualStartDATE)) / 3_600_000;

/** "1:30" of 1.5, as hours are entered. */
function clock(hours: number): string {
  // Rounding to whole minutes comes before the split, so the minutes never reach 60: 1.999 hours
  // are 120 minutes and give "2:00", not "1:60".
  const minutes = Math.round(hours * 60);
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`;
}

/** A job as its machine's service history tells a reader of this language. */
export function historyEntry(job: JoinedRow, store: Store, language: string) {
  // The fields taken out by name are placed one by one below. The rest stays in planned, which
  // supplies the planned start and finish.
  const { PrimaryKey, EquipmentID, ServiceAssignmentNumber, Description, ...planned } = job.main;
  // Finds the records of a table that carry this job's key. Times, reported hours and meter
  // readings all come through here.
  const of = (table: string) => store.table(table).where({ ServiceAssignmentID: PrimaryKey });
  // Keeps the order in which the table gives its records. That matters below, where the first
  // start and the last completion are taken, so a job that was interrupted runs from one to the
  // other.
  const timesOf = (status: number): readonly unknown[] =>
    of('ServiceAssignmentTime')
      .filter(({ Status }) => Status === status)
      .map(({ UpdateDATE }) => UpdateDATE);
  // Counts only reports of status 90. The hours are added up before they are rounded: 0.5 and 1.25
  // give 1.75 and so "1:45". Without any report the text is "0:00".
  const approvedHours = (...types: readonly number[]): string =>
    clock(
      of('ServiceAssignmentReportedTime')
        .filter((report) => report.Status === 90 && types.includes(Number(report.TimeReportLineType)))
        .reduce((sum, report) => sum + hoursOf(report), 0),
    );
  const approvedAt = job.value('ServiceAssignmentElement.StatusChangeDATE');
  const OrderNumber = job.value('ServiceOrderHead.OrderNumber');
  // Numbers start at 1 and keep the names apart: the second reading becomes Meter2 and
  // MeterValue2. Without the number, later readings would overwrite earlier ones when all are
  // merged into one object.
  const readings = of('MeterReading').map(({ EquipmentMeterID, ReadingValue }, index) => ({
    [`Meter${index + 1}`]: field(
      'Meter',
      store.table('EquipmentMeter').get(EquipmentMeterID)?.MeterIdentifier,
    ),
    [`MeterValue${index + 1}`]: field('MeterValue', ReadingValue),
  }));
  // Without any, the app would show an empty page.
  const meters = readings.length ? readings : [{ Meter1: field('Meter', 'None was read') }];
  // OrderDATE is the stored value, while the dates in MappedHistoryData are written out as text.
  // Start and finish fall back on the plan where no such time was recorded.
  return {
    PrimaryKey,
    EquipmentID,
    OrderDATE: approvedAt,
    OrderNumber,
    OperationNumber: ServiceAssignmentNumber,
    MappedHistoryData: {
      ...labelledByName({
        WorkOrderNumber: OrderNumber,
        Service: job.value('Service.Description'),
        OperationDescription: Description,
        TravelTime: approvedHours(LineTypes.TravelByHours, LineTypes.TravelByStartStop),
        LaborTime: approvedHours(LineTypes.LaborByHours, LineTypes.LaborByStartStop),
        ActualStartDate: written(timesOf(StatusType.WorkStarted)[0] ?? planned.AssignmentPlannedStartDATE),
        ActualFinishDate: written(
          timesOf(StatusType.WorkCompleted).at(-1) ?? planned.AssignmentPlannedFinishDATE,
        ),
        ReportingDate: written(approvedAt),
        Responsible: technicianOf(job),
        Facility: job.value('Facility.Name'),
        ProductStructureType: 'Maintenance',
      }),
      ...Object.fromEntries(UNUSED.map((name) => [name, field('', '')])),
      ...Object.assign({}, ...meters),
      OperationNotes: workDone(job, store, language),
    },
  };
}

/** What was found on a job and done about it; empty when nobody has reported that. */
export function serviceReport(job: JoinedRow, store: Store) {
  const { main } = job;
  // The symptom decides: without its code no cause or action is told either, even if one was
  // entered.
  if (!main.ServiceErrorSymptomCODE) return {};
  // Reads the code and the free text of one finding, such as ServiceErrorCauseCODE and
  // ServiceErrorCauseText. The code is answered by its description, or by empty text if the code
  // is unknown.
  const finding = (name: string, label: string) => {
    const code = store.table('Code').get(main[`${name}CODE`]);
    const words = main[`${name}Text`];
    return {
      [`${name}CODE`]: field(label, code?.Description),
      [`${name}Text1`]: field(words ? `${label}Text` : '', words),
    };
  };
  return {
    ...labelledByName({
      ItemNumber: main.ItemCausingFailureProductNo,
      SerialNumber: main.ItemCausingFailureSerialNumber,
      Technician: technicianOf(job),
    }),
    ...finding('ServiceErrorSymptom', 'Symptom'),
    ...finding('ServiceErrorCause', 'Cause'),
    ...finding('ServiceAction', 'Action'),
    ServiceRepairNotebookText1: field('RepairNotes', notesOf(job)),
  };
}

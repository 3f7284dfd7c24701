import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import type { HistoryEntry, HistoryField } from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { text } from 'tavrin-common/ui/kit/text';

/** A labelled value as the screen shows it. */
export interface Cell {
  readonly label: string;
  readonly value: string;
  readonly isMultiline?: boolean;
}
/** Cells under a heading; they stand two in a row. */
export interface Block {
  readonly heading?: string;
  readonly cells: readonly Cell[];
}
/** Fields by name, each with the key of its label. The server may leave out any part of that. */
export type Fields = Readonly<Record<string, unknown>>;

export function fieldOf(fields: Fields, name: string): HistoryField {
  const field = fields[name];
  const { StringKey, Value }: { StringKey?: unknown; Value?: unknown } =
    typeof field === 'object' && field !== null ? field : {};
  return { StringKey: String(StringKey ?? ''), Value: String(Value ?? '') };
}

/** Makes cells of these fields. A field that carries no key has no label, whatever the fallback. */
function cellsOf(fields: Fields) {
  const read = (name: string): string => fieldOf(fields, name).Value;
  function cell(name: string, fallback: string, value = read(name)): Cell {
    const { StringKey } = fieldOf(fields, name);
    return { label: StringKey && text(StringKey, fallback), value };
  }
  const multiline = (...args: Parameters<typeof cell>): Cell => ({ ...cell(...args), isMultiline: true });
  return {
    read,
    cell,
    multiline,
    date: (name: string, fallback: string): Cell =>
      cell(
        name,
        fallback,
        DateUtils.utcDateTimeToLocalDateTime(read(name), 6, '', true) ||
          text('Label_NoDateAndTimeHint', 'No Date and Time Specified'),
      ),
    /** The fields `name`1 and `name`2 as the two lines of one cell. */
    lines: (name: string, fallback: string): Cell =>
      multiline(`${name}1`, fallback, `${read(`${name}1`)}\n${read(`${name}2`)}`.trim()),
  };
}

const joined = (...parts: readonly string[]): string => parts.filter(Boolean).join('-');

export function detailBlocks(entry: HistoryEntry): Block[] {
  const { read, cell, multiline, date } = cellsOf(entry.MappedHistoryData);
  const reference = ['ReferenceOrderCategory', 'ReferenceOrderNumber', 'ReferenceOrderLineNumber'].map(read);
  return [
    {
      heading: text('Label_WorkOrderInformation', 'Work Order Information'),
      cells: [
        cell('WorkOrderNumber', 'Work order number', joined(entry.OrderNumber, entry.OperationNumber)),
        cell('ReferenceOrderNumber', 'Reference order number', joined(...reference)),
        cell('Service', 'Service number'),
        cell('OrderType', 'Order type'),
      ],
    },
    {
      heading: text('Label_OperationInformation', 'Operation Information'),
      cells: [
        cell('OperationDescription', 'Operation description'),
        cell('WorkCenter', 'Work center'),
        cell('TravelTime', 'Travel time'),
        cell('LaborTime', 'Labor time'),
        date('ActualStartDate', 'Actual start date and time'),
        date('ActualFinishDate', 'Actual finish date and time'),
        date('ReportingDate', 'Last report date and time'),
        cell('Responsible', 'Reponsible'),
        multiline('TextLine1', 'Text Line 1'),
        multiline('TextLine2', 'Text Line 2'),
        cell('Downtime', 'Downtime'),
      ],
    },
  ];
}

/** One row for each meter that was read; no block at all without one. */
export function meterBlocks(entry: HistoryEntry): Block[] {
  const { read, cell } = cellsOf(entry.MappedHistoryData);
  const cells = [1, 2, 3, 4]
    .filter((n) => read(`Meter${n}`))
    .flatMap((n) => [cell(`Meter${n}`, 'Meter'), cell(`MeterValue${n}`, 'Meter value since installation')]);
  return cells.length ? [{ heading: text('Label_MeterReading', 'Meter Reading'), cells }] : [];
}

export function reportBlocks(report: Fields): Block[] {
  const { cell, lines } = cellsOf(report);
  const codes = ['ServiceErrorSymptom', 'ServiceErrorCause', 'ServiceAction'].flatMap((name, at) => [
    cell(`${name}CODE`, `Error code ${at + 1}`),
    lines(`${name}Text`, `Error code ${at + 1} text lines`),
  ]);
  return [
    {
      cells: [
        cell('ItemNumber', 'Item causing failure - Item number'),
        lines('ItemCausingFailureText', 'Item causing failure text lines'),
        cell('SerialNumber', 'Item causing failure - Serial Number'),
        cell('BreakdownCause', 'Service breakdown cause code'),
      ],
    },
    { cells: [...codes, cell('Technician', 'Technician')] },
    {
      heading: cell('ServiceRepairNotebookID', 'Repair Notes').label,
      cells: [lines('ServiceRepairNotebookText', 'Text')],
    },
  ];
}

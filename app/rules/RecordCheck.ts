// What a rule may ask about the record that is to be saved, and what it may answer.
import type { LineTimeReport } from 'tavrin-common/common/cache/timeReports';
import { getString, withValues } from 'tavrin-common/common/facts/texts';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { PartUse } from 'tavrin-common/common/validation/usedQuantity';

/** The features and settings that bear on a save. */
export interface RuleSettings {
  /** Costs are records of their own table instead of service lines. */
  readonly keepsCostsApart: boolean;
  readonly limitsCostDecimals: boolean;
  readonly allowsZeroHours: boolean;
  readonly reportsTimeAutomatically: boolean;
  /** Time in the future may be kept as a draft. */
  readonly draftsFutureTime: boolean;
  /** Time by start and stop is held against all assignments and their statuses. */
  readonly controlsSeveralOperations: boolean;
}

/** Another time report, as far as the overlap tests read it. */
export type OtherReport = Readonly<
  Partial<
    Record<'PrimaryKey' | 'TimeReportLineType' | 'Status' | 'ActualStartDATE' | 'ActualFinishDATE', unknown>
  >
> & {
  /** What its job is called, where that is another one. */
  readonly otherJob?: string;
};

/** The record in a form at the moment of saving: read once by `readRecordCheck`, then a plain value. */
export interface RecordCheck {
  /** The name of the form's main table. */
  readonly table: string;
  readonly rowLink?: string | null;
  /** The records as they were read, and the same with the technician's edits. */
  readonly loaded: EntityMap;
  readonly current: EntityMap;
  /** The technician's edits, by "Table.Column". */
  readonly changes: Readonly<EntityRecord>;
  /** Whether the open tab shows the repair notes. */
  readonly hasNotebookField: boolean;
  /** The times of the assignment's other labour and travel lines. */
  readonly otherLineTimes: readonly Pick<LineTimeReport, 'StartDate' | 'FinishDate'>[];
  /** The assignment's other time reports. */
  readonly otherReports: readonly OtherReport[];
  /** The reports of all the agenda's assignments, where several operations are controlled. */
  readonly reportsOfAgenda: readonly OtherReport[];
  /** The office's last reading of the meter, from the list row that it was opened from. */
  readonly previousReading?: unknown;
  /** How much of a part was used before. */
  readonly use: PartUse;
  readonly settings: RuleSettings;
  /** The time of the check, in epoch ms. */
  readonly now: number;
  /** Gives a column's label in the form, or ''. */
  labelOf(table: string, column: string): string;
}

/**
 * What stands between a record and its save.
 * - `error`: the text is shown, and nothing is saved.
 * - `dateOrQuantity`: a line has both times and a quantity; the technician says which of them is reported.
 * - `reportQuantityOnly`: a line has a quantity and half an interval; it is saved without its times, unasked.
 * - `futureDraft`: the time lies ahead; the text asks whether to keep it as a draft.
 */
export interface Finding {
  readonly kind: 'error' | 'dateOrQuantity' | 'reportQuantityOnly' | 'futureDraft';
  readonly text: string;
  /** The columns whose fields are marked, as "Table.Column". */
  readonly columns?: readonly string[];
  /** Other columns that it is about. A change there may settle it too, and ends the marks. */
  readonly alsoAbout?: readonly string[];
}
/** A rule answers with its first test that fails, or with nothing. */
export type Rule = (check: RecordCheck) => Finding | undefined;

export const refuse = (key: string, english?: string, ...columns: string[]): Finding => ({
  kind: 'error',
  text: getString(key, english),
  columns,
});

/** Refuses the later of two dates for how it stands to the earlier one. */
export const refuseOrder = (key: string, earlier: string, later: string, english?: string): Finding => ({
  ...refuse(key, english, later),
  alsoAbout: [earlier],
});

/** Puts the figures that a rule knows into its refusal. */
export const withFigures = (finding: Finding, ...figures: readonly unknown[]): Finding => ({
  ...finding,
  text: withValues(finding.text, figures),
});

/** What a box says of a finding: also which field is meant, unless the text names it. */
export function textOf({ text, columns = [] }: Finding, { labelOf }: Pick<RecordCheck, 'labelOf'>): string {
  const [table = '', column = ''] = (columns.length === 1 && columns[0]?.split('.')) || [];
  const label = labelOf(table, column);
  return text.toLowerCase().includes(label.toLowerCase()) ? text : `${label}: ${text}`;
}

/** A table that the form lacks reads as a record without values. */
export const extractEntity = (entities: EntityMap, table: string): EntityRecord => entities[table] ?? {};

/** A record's date in epoch ms. An empty one is NaN, which is neither before nor after any other. */
export const timeOf = (value: unknown): number =>
  (StringUtils.isNumeric(value) && Number(value)) || Number.NaN;

/** Refuses the first of these dates that lies ahead, under its label. */
export function futureDate(check: RecordCheck, table: string, ...columns: string[]): Finding | undefined {
  const record = extractEntity(check.current, table);
  const column = columns.find((name) => timeOf(record[name]) > check.now);
  if (!column) return undefined;
  return {
    kind: 'error',
    text: `${check.labelOf(table, column)} - ${getString('MessageBox_FutureDateNotAllowed')}`,
    columns: [`${table}.${column}`],
  };
}

/*
 * Turns the stored records of a job into titled blocks of text: notes, dates, parts, costs and
 * inspections. workDone gathers the records and hands them to small helpers that each write one
 * kind of line. Blocks without any text are dropped at the end, so the helpers may return empty
 * lists. The language affects only how dates and times are written; the titles are fixed.
 */
import { base64 } from 'tavrin-common/core/codec/base64';
import type { JoinedRow } from '../lists/JoinedRow';
import type { Store } from '../store/Store';
import type { Fields } from '../store/Table';
import { usedInAll } from '../writes/backOfficeWork';
import { inspectionTasks } from './safety';

/**
 * The notes are stored as base64. A job without a notebook is read as an empty text.
 */
export const notesOf = (job: JoinedRow): string =>
  base64.read(String(job.value('ServiceRepairNotebook.TextData') ?? ''));

/** "29/12/2026 13:02", as the app writes it beside the text on a device of this language. */
function written(time: unknown, language: string): string {
  const at = new Date(Number(time));
  const day = at.toLocaleDateString(language, { year: 'numeric', month: '2-digit', day: '2-digit' });
  return `${day} ${at.toLocaleTimeString(language, { timeStyle: 'short' })}`;
}
const nameOfCode = (code: unknown, store: Store): unknown => store.table('Code').get(code)?.GlobalCodeId;
/**
 * A date that is empty or 0 yields no line, because flatMap swallows the empty list.
 */
const datesOf = ({ main }: JoinedRow, language: string): string[] =>
  [
    ['Broke down on', main.EquipmentBreakdownDATE],
    ['Work done on', main.EquipmentReadyDATE],
    ['Back in use since', main.EquipmentOperationalDATE],
  ].flatMap(([name, time]) => (time ? `${name} ${written(time, language)}` : []));

/** "Pressure at the inlet: 1.2 bar", or "Area secured? Yes". */
function resultOf(task: JoinedRow, store: Store): string {
  const { ReportedValue, UnitCODE, Remark } = task.main;
  // Where the task has a fixed set of answers, the reported value is looked up among them so that
  // the reader sees the answer's name. A measured value finds no match and is shown itself.
  const choice = store.table('ServiceCheckListResultValue').where({
    ServiceCheckListResultID: task.value('ServiceCheckListResult.PrimaryKey'),
    ExpectedValue: ReportedValue,
  })[0];
  const unit = nameOfCode(UnitCODE, store);
  // The unit appears only behind a reported value: '1.2' with the unit 'bar' gives "1.2 bar",
  // while a task with just a remark shows the remark alone.
  const result = [choice?.Name ?? ReportedValue, ReportedValue && unit].filter(Boolean).join(' ');
  const asked = String(task.value('ServiceCheckListTask.Description'));
  return `${asked}${asked.endsWith('?') ? '' : ':'} ${[result, Remark].filter(Boolean).join(', ')}`;
}

/** What was done on a job, as texts with their titles, for a reader of this language. */
export function workDone(job: JoinedRow, store: Store, language: string) {
  const key = job.main.PrimaryKey;
  const used = ['ServiceLine', 'ServiceMiscCostLine']
    .flatMap((table): readonly Fields[] => store.table(table).where({ ServiceAssignmentID: key }))
    .filter((line) => usedInAll(line) > 0);
  // A line without a LineType gives 0 or NaN, fails the comparison and so lands under Costs.
  const isMaterial = ({ LineType }: Fields): boolean => Number(LineType) >= 10;
  const linesOf = (lines: readonly Fields[]): string[] =>
    lines.map((line) => {
      // Two pieces of SEAL-12 read "2 pcs SEAL-12" and then the product's name; with no unit known
      // it is "2 × SEAL-12".
      const unit = nameOfCode(line.QtyBasicUnitCODE, store) ?? '×';
      return [usedInAll(line), unit, line.ProductNo, line.ProductName].filter(Boolean).join(' ');
    });
  const reported = inspectionTasks(store, key).filter(({ main }) => main.ReportedValue || main.Remark);
  // Empty notes still split into one empty line, so the last filter looks at the joined text and
  // not at the number of lines.
  return [
    { TextBlock: 'Repair notes', TextLines: notesOf(job).split('\n') },
    { TextBlock: 'Breakdown and work', TextLines: datesOf(job, language) },
    { TextBlock: 'Parts used', TextLines: linesOf(used.filter(isMaterial)) },
    { TextBlock: 'Costs', TextLines: linesOf(used.filter((line) => !isMaterial(line))) },
    { TextBlock: 'Safety check and inspections', TextLines: reported.map((task) => resultOf(task, store)) },
  ].filter(({ TextLines }) => TextLines.join(''));
}

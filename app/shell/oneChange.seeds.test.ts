import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import type { Day } from './testing/day/Day';
import { columnOf, fieldsIn, isNumber, namedColumnsOf, pickAnother, TYPED } from './testing/day/fields';
import { type DemoForm, FORMS } from './testing/day/forms';
import { inForm, saveForm } from './testing/day/inForm';
import { loadApp } from './testing/day/loadApp';
import { BY_THE_WAY, changesSince, recordsOf } from './testing/day/office';

const app = await loadApp();

/** What follows from an entry, whatever the form's definition says. */
const FOLLOWS: Readonly<Record<string, readonly string[]>> = {
  'ServiceAssignmentElementValue.ReportedValue': ['ServiceAssignmentElementValue.ReportingDATE'],
  'ServiceAssignmentElementValue.Remark': ['ServiceAssignmentElementValue.ReportingDATE'],
  'EquipmentMeter.LastMeterReadingValue': ['EquipmentMeter.LastMeterReadingDATE'],
  'AsBuiltStructureMeters.LastMeterReadingValue': [
    'AsBuiltStructureMeters.LastMeterReadingDATE',
    'AsBuiltStructureMeters.MeterValueSinceNew',
  ],
  // The office dates such a report by its start.
  'ServiceAssignmentReportedTime.ActualStartDATE': ['ServiceAssignmentReportedTime.TransactionDATE'],
  // The office judges hours anew that are handed in once more.
  'ServiceAssignmentReportedTime.ForApproval': [
    'ServiceAssignmentReportedTime.RejectionReasonCODE',
    'ServiceAssignmentReportedTime.RejectionReasonText',
  ],
  // Another item has neither the number nor the description of the last one.
  'ServiceLine.ProductNo': ['ServiceLine.SerialNumber', 'ServiceLine.ProductDescription'],
  'ServiceAssignment.ItemCausingFailureProductNo': ['ServiceAssignment.ItemCausingFailureSerialNumber'],
  // A place belongs to its kind of address, and has filled the fields below it.
  'ServiceLineAddress.AddressSource': [
    'ServiceLineAddress.Place',
    ...namedColumnsOf('ServiceLineAddress.Place'),
  ],
};

/** Changes one field of a record that a colleague has filled in, and saves it. */
async function changeOne(day: Day, form: DemoForm): Promise<string | undefined> {
  const { page, dice, server } = day;
  const before = recordsOf(server);
  const field = dice.pick(fieldsIn(page));
  const column = columnOf(field);
  day.note(column);
  if (!field.matches(TYPED)) await pickAnother(day, field);
  else await page.type(field, isNumber(field) ? String(Number.parseInt(field.value, 10) + 1) : '4321');

  const isSaved = await saveForm(day, form);
  const changes = changesSince(before, server).filter((change) => !BY_THE_WAY.test(change.column));
  const changed = [column, form.follows ?? []].flat();
  const expected = isSaved
    ? changed.flatMap((one) => [one, ...namedColumnsOf(one), ...(FOLLOWS[one] ?? [])])
    : [];
  const isOfAnother = ({ table, key }: (typeof changes)[number]) =>
    changes.some((change) => change.table === table && change.key !== key);
  const strange = changes.filter((change) => !expected.includes(change.column) || isOfAnother(change));
  return strange.length ? `Has changed too: ${JSON.stringify(strange)}` : undefined;
}

testSeeds('whoever changes one field changes nothing else at the office', seedsUpTo(FORMS.length), (seed) =>
  inForm(seed, app, FORMS, changeOne),
);

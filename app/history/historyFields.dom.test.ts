/*
 * Checks how history fields become labels and values by calling the block builders directly, with
 * nothing rendered. The expected labels are the fallback texts, since the keys are made up from
 * the field names.
 */
import { expect, test } from 'vitest';
import { detailBlocks } from './EquipmentServiceHistoryDetails';
import { meterBlocks } from './EquipmentServiceHistoryMeterReadings';
import { reportBlocks } from './EquipmentServiceHistoryServiceErrorReport';
import type { Block } from './historyFields';

const fields = (values: Record<string, string>) =>
  Object.fromEntries(
    Object.entries(values).map(([name, Value]) => [name, { StringKey: `Key_${name}`, Value }]),
  );
/**
 * OperationNumber belongs to the entry and not to the mapped fields, hence its own parameter. The
 * order number is '100' in each case.
 */
const entry = (values: Record<string, string>, OperationNumber = '') => ({
  PrimaryKey: 'A',
  EquipmentID: null,
  OrderDATE: 0,
  OrderNumber: '100',
  OperationNumber,
  MappedHistoryData: fields(values),
});
/**
 * A field that the case doesn't name has no key and so no label, and drops out here. That also
 * hides the 'No Date and Time Specified' of dates left out of the case.
 */
const shown = (blocks: Block[]) =>
  blocks
    .flatMap(({ cells }) => cells)
    .filter(({ label }) => label)
    .map(({ label, value }) => `${label}: ${value}`);

// The blocks are built while this table is evaluated, before its tests run. In the last case the
// two lines join to a break followed by 'Sealed', and trim removes the break.
test.each([
  [
    'order and operation are joined',
    detailBlocks(entry({ WorkOrderNumber: 'x' }, '20')),
    ['Work order number: 100-20'],
  ],
  [
    'empty parts of a number are left out',
    detailBlocks(entry({ ReferenceOrderNumber: '7', ReferenceOrderLineNumber: '1' })),
    ['Reference order number: 7-1'],
  ],
  [
    'an empty date says so',
    detailBlocks(entry({ ReportingDate: '' })),
    ['Last report date and time: No Date and Time Specified'],
  ],
  [
    'only meters that were read have a row',
    meterBlocks(entry({ Meter1: '', Meter3: 'HRS', MeterValue3: '12' })),
    ['Meter: HRS', 'Meter value since installation: 12'],
  ],
  [
    'an empty first line leaves no break',
    reportBlocks(fields({ ServiceActionText1: '', ServiceActionText2: 'Sealed' })),
    ['Error code 3 text lines: Sealed'],
  ],
])('%s', (_, blocks, expected) => {
  expect(shown(blocks)).toEqual(expected);
});

/*
 * Checks structureTree and workUnderWay on a small crane whose data contain a ring. The tree is
 * drawn as a string that shows nesting, actions, the job's equipment and open branches at once.
 */
import { expect, test } from 'vitest';
import { type StructurePart, structureTree, workUnderWay } from './structureTree';

/**
 * An empty serial stands for a position without a component, at which the expected action is an
 * installation.
 */
const at = (Position: string, holder: string, serial: string, more = {}) => ({
  Position,
  EquipmentID: holder,
  ComponentEquipmentID: serial || null,
  ComponentSerialNumber: serial,
  ComponentProductNo: 'X',
  PlaceHolder: 0,
  Enabled: true,
  MeterReportingLevel: 1,
  ...more,
});
/**
 * The crane holds 10 and 20, the hoist 11 and the motor 12. Position 12 leads back to the crane,
 * which is already among the holders above, so nothing follows below it.
 */
const ROWS = [
  at('10', 'crane', 'hoist', { Level: 1, ProductNo: 'CRANE' }),
  at('11', 'hoist', 'motor', { Path: 'hoist -> motor' }),
  at('20', 'crane', '', {
    MeterReportingLevel: 2,
    Enabled: false,
    TransactionCode: 2,
    PositionDescription: 'Hook',
  }),
  at('12', 'motor', 'crane', { PlaceHolder: 1 }), // a ring in the data
];
/**
 * These values match position 11. Its path without the last serial leaves "hoist", so 10 is
 * opened, while 11 itself stays closed.
 */
const JOB = { mainEquipmentID: 'crane', equipmentSerialNumber: 'motor', equipmentProductNo: 'X' };

/** The position, "r" or "i" for its action, "*" for the job's equipment; an open branch in round brackets. */
function drawn({ lines, action, isJobEquipment, expanded, children }: StructurePart): string {
  const below = children.map(drawn).join(' ');
  const sign = `${action ? (action.code === 2 ? 'r' : 'i') : ''}${isJobEquipment ? '*' : ''}`;
  return `${lines[0]?.slice(0, 2)}${sign}${below && (expanded ? `(${below})` : `[${below}]`)}`;
}

test.each([
  ['opens the way to the job’s equipment and ends at a ring', {}, 'CR(10r(11r*[12]) 20i)'],
  ['keeps only the positions at which meters are reported', { asbuiltPositions: 1 }, 'CR(10r(11r*[12]))'],
])('the tree %s', (_, filter, expected) => {
  const tree = structureTree(ROWS, JOB, filter);
  expect(tree && drawn(tree)).toBe(expected);
});

test('work under way is told once for its position; without a top row there is no tree', () => {
  const tree = structureTree(ROWS, JOB, {});
  // Position 20 is neither enabled, failed nor completed, which counts as under way; code 2 makes
  // it a removal.
  expect(tree && workUnderWay(tree)).toEqual(['20 | Hook is being removed']);
  expect(tree?.children[1]?.state?.text).toBe('20 | Hook is being removed');
  // Without the first row no Level is 1, and so there is no top.
  expect(structureTree(ROWS.slice(1), JOB, {})).toBeUndefined();
});

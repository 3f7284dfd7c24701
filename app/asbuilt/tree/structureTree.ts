import { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';

/** The machine whose structure is shown, and the part of it that the job is about. */
export interface JobEquipment {
  readonly mainEquipmentID: string;
  readonly equipmentSerialNumber: string;
  readonly equipmentProductNo: string;
}
/** The two check boxes of the filter; stored as they are. */
export interface StructureFilter {
  /** Shows only the positions at which meters are reported. */
  readonly asbuiltPositions?: boolean | number;
  readonly asbuiltMeterData?: boolean | number;
}
/** What can be done at a position: take its component out, or put one in. */
export interface PositionAction {
  readonly code: AsBuiltTransactionCodes;
  readonly row: EntityRecord;
}
/** The main equipment or one of its positions, with all that is shown of it. */
export interface StructurePart {
  readonly lines: readonly string[];
  readonly meters?: readonly { readonly name: string; readonly value: string }[];
  readonly state?: { readonly text: string; readonly className: string };
  readonly isJobEquipment?: boolean;
  readonly action?: PositionAction;
  readonly expanded: boolean;
  readonly children: readonly StructurePart[];
}

const { Remove, Install } = AsBuiltTransactionCodes;
const shown = (value: unknown): string =>
  value == null || StringUtils.isNullOrEmptyOrNULLString(String(value)) ? '' : String(value);
export const joinedLine = (...values: readonly unknown[]): string =>
  values.map(shown).filter(Boolean).join(' | ');
const takesActions = (row: EntityRecord): boolean => Number(row.PlaceHolder ?? Number.NaN) === 0;

/** The state of a position's transaction: the first flag that is set counts. */
const STATES = [
  [
    'HasFailed',
    'asBuiltErrorMessage',
    'Label_AsBuiltTransactionFailed',
    'Transaction failed. See Transaction Manager',
  ],
  [
    'Completed',
    'asBuiltAwaitingRefresh',
    'Label_AsBuiltAwaitingRefresh',
    'Transaction successful. Awaiting refresh of As Built Structure.',
  ],
  [
    'HasPending',
    'asBuiltAwaitingRefresh',
    'Label_AsBuiltAwaitingApproval',
    'Awaiting back office to confirm transaction.',
  ],
] as const;

/** What is under way says so in any case: nothing can be done at its position meanwhile. */
function stateOf(row: EntityRecord): StructurePart['state'] {
  const found = STATES.find(([flag]) => row[flag]);
  if (found) return { className: found[1], text: text(found[2], found[3]) };
  const isLocked = takesActions(row) && isUnderWay(row);
  return isLocked ? { className: 'asBuiltAwaitingRefresh', text: underWayText(row) } : undefined;
}
const metersOf = (row: EntityRecord): StructurePart['meters'] =>
  [1, 2, 3, 4]
    .map((n) => ({ name: shown(row[`ComponentMeter${n}`]), value: shown(row[`Meter${n}Value`]) }))
    .filter(({ name }) => name);

function groupBy(rows: readonly EntityRecord[], column: string): Map<unknown, EntityRecord[]> {
  const groups = new Map<unknown, EntityRecord[]>();
  for (const row of rows) groups.get(row[column])?.push(row) ?? groups.set(row[column], [row]);
  return groups;
}

/** Builds the tree that the filter lets through, opened down to the job's equipment. Undefined without a top row. */
export function structureTree(
  rows: readonly EntityRecord[],
  job: JobEquipment,
  filter: StructureFilter,
): StructurePart | undefined {
  const top = rows.findLast((row) => Number(row.Level) === 1);
  if (!top) return undefined;
  const isJobEquipment = (row: EntityRecord): boolean =>
    row.ComponentSerialNumber === job.equipmentSerialNumber &&
    row.ComponentProductNo === job.equipmentProductNo;
  const serialsToOpen = shown(rows.findLast(isJobEquipment)?.Path).split(' -> ').slice(0, -1);
  const passing = filter.asbuiltPositions
    ? rows.filter((row) => Number(row.MeterReportingLevel) === 1)
    : rows;
  const byHolder = groupBy(passing, 'EquipmentID');

  /** `above` are the holders on the way down: an equipment that holds itself ends the walk. */
  function partsIn(holder: unknown, above: readonly unknown[]): StructurePart[] {
    if (!holder || above.includes(holder)) return [];
    const positions = [...groupBy(byHolder.get(holder) ?? [], 'ComponentEquipmentID').values()].flat();
    return positions.map((row) => ({
      lines: [
        joinedLine(row.Position, row.PositionDescription),
        joinedLine(row.ComponentProductNo, row.ComponentSerialNumber),
        shown(row.ComponentProductName),
      ].filter(Boolean),
      meters: filter.asbuiltMeterData ? metersOf(row) : undefined,
      state: filter.asbuiltPositions ? undefined : stateOf(row),
      isJobEquipment: isJobEquipment(row),
      action: takesActions(row)
        ? {
            code: row.ComponentSerialNumber ? Remove : Install,
            row: { ...row, MainEquipmentID: job.mainEquipmentID },
          }
        : undefined,
      expanded: serialsToOpen.includes(shown(row.ComponentSerialNumber)),
      children: partsIn(row.ComponentEquipmentID, [...above, holder]),
    }));
  }
  return {
    lines: [joinedLine(top.ProductNo, top.SerialNumber), shown(top.ProductName)],
    expanded: true,
    children: partsIn(job.mainEquipmentID, []),
  };
}

/** One sentence for each position whose removal or installation is still under way. */
export const workUnderWay = ({ action, children }: StructurePart): string[] => [
  ...children.flatMap(workUnderWay),
  ...(action && isUnderWay(action.row) ? [underWayText(action.row)] : []),
];
const isUnderWay = (row: EntityRecord): boolean => !row.Enabled && !row.HasFailed && !row.Completed;
const underWayText = ({ TransactionCode, Position, PositionDescription }: EntityRecord): string =>
  Number(TransactionCode) === Remove
    ? text('Label_ComponentBeingRemoved', '{0} | {1} is being removed', Position, PositionDescription)
    : text('Label_ComponentBeingInstalled', '{0} | {1} is being installed', Position, PositionDescription);

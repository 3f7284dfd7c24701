// What a new assignment takes from the base data: its element's number, its inspection tasks and its meters.
import { logged } from '../common/device/logged';
import { ParseUtils } from '../common/utils/ParseUtils';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';

type Cell = string | number | null;
/**
 * An assignment may lack a work centre or equipment; `read` then answers with an empty list.
 */
type Id = string | null | undefined;

/**
 * Each name is a table and a column joined by an underscore. `selected` relies on this, and the
 * rows carry the same names.
 */
const TASK_COLUMNS = [
  'ServiceCenterOpElement_ElementNumber',
  'ServiceCheckList_InspectionIdentity',
  'ServiceCheckList_InspectionSkillCODE',
  'Code_Description',
  'ServiceCheckListTask_PrimaryKey',
  'ServiceCheckListTask_ResultIdentity',
  'ServiceCheckListTask_LineNumber',
  'ServiceCheckListTask_Description',
  'ServiceCheckListTask_ResultUnitCODE',
  'ServiceCheckListResult_PrimaryKey',
  'ServiceCheckListResult_Description',
  'ServiceCheckListResult_ResultType',
  'ServiceCheckListResult_NoOfDecimals',
] as const;
/** What a task's value is checked against. These columns keep their plain names. */
export const LIMIT_COLUMNS = [
  'ExpectedValue',
  ...['RangeValueFrom', 'RangeValueTo', 'ExternalLimitFrom', 'ExternalLimitTo'],
  ...['AlarmLimitFrom', 'AlarmLimitTo', 'TrendLimit'],
  ...['Operator1', 'Operator2', 'Operator3', 'Operator4', 'Operator5', 'Operator6', 'Operator7'],
] as const;
const METER_COLUMNS = [
  'EquipmentMeter_PrimaryKey',
  'EquipmentMeter_MeterValueSinceNew',
  'EquipmentMeter_MeterSinceNewLogDATE',
  'EquipmentMeter_MeterIdentifier',
  'EquipmentMeter_LastMeterReadingValue',
  'EquipmentMeterDescription_Description',
  'MeterIdentifierExtended_MeterUsage',
  'MeterIdentifierExtended_NumberOfDecimals',
] as const;

/**
 * Derived from the column lists, so a column added to a list appears in the statement and in the
 * type together. A cell may be null, among other reasons because a left join found no partner.
 */
export type WorkCenterTask = Readonly<Record<(typeof TASK_COLUMNS | typeof LIMIT_COLUMNS)[number], Cell>>;
export type EquipmentMeterRow = Readonly<Record<(typeof METER_COLUMNS)[number], Cell>>;

/**
 * `replace` with a text swaps the first underscore only: `Code_Description` becomes
 * `Code.Description AS Code_Description`. A table whose own name has an underscore would be split
 * in the wrong place.
 */
const selected = (columns: readonly string[]): string =>
  columns.map((name) => `${name.replace('_', '.')} AS ${name}`).join(', ');

/**
 * Adding 0 makes SQLite compare numbers even where the column holds text, so 9 sorts before 10.
 * The descending type puts type 2 ahead of type 1, and the limit keeps the first row.
 */
const ELEMENT_NUMBER = `
  SELECT ElementNumber FROM ServiceCenterOpElement
    WHERE ServiceCenterID = ? COLLATE NOCASE AND ElementType + 0 IN (1, 2)
    ORDER BY ElementType + 0 DESC, ElementNumber + 0 LIMIT 1`;

/**
 * The inner joins drop elements without a check list and check lists without tasks. The left joins
 * keep a task whose result or skill code is not found, with nulls in those columns. The limit
 * columns get their table here, as their names do not carry it.
 */
const TASKS = `
  SELECT ${selected(TASK_COLUMNS)}, ${LIMIT_COLUMNS.map((name) => `ServiceCheckListTask.${name} AS ${name}`).join(', ')}
    FROM ServiceCenterOpElement
    JOIN ServiceCheckList ON ServiceCheckList.InspectionIdentity = ServiceCenterOpElement.InspectionIdentity
    JOIN ServiceCheckListTask ON ServiceCheckListTask.ServiceCheckListID = ServiceCheckList.PrimaryKey
    LEFT JOIN ServiceCheckListResult ON ServiceCheckListResult.ResultIdentity = ServiceCheckListTask.ResultIdentity
    LEFT JOIN Code ON Code.PrimaryKey = ServiceCheckList.InspectionSkillCODE
    WHERE ServiceCenterOpElement.ServiceCenterID = ? COLLATE NOCASE
    ORDER BY ServiceCenterOpElement.ElementNumber + 0, ServiceCheckListTask.LineNumber + 0`;

/**
 * The grouping gives one row for a meter even when it has several descriptions; which of them is
 * shown is then left to SQLite. Without an ORDER BY, callers cannot count on the order of the
 * meters.
 */
const METERS = `
  SELECT ${selected(METER_COLUMNS)}
    FROM EquipmentMeter
    LEFT JOIN EquipmentMeterDescription ON EquipmentMeterDescription.EquipmentMeterID = EquipmentMeter.PrimaryKey
    LEFT JOIN MeterIdentifierExtended ON MeterIdentifierExtended.PrimaryKey = EquipmentMeter.MeterIdentifierExtendedID
    WHERE EquipmentMeter.EquipmentID = ? COLLATE NOCASE
    GROUP BY EquipmentMeter.PrimaryKey`;

/**
 * An id that is null, undefined or empty gives no rows and runs no query. Each statement must have
 * exactly one placeholder, for the id. `Row` is taken on the caller's word and has to match the
 * selected columns.
 */
const read = async <Row>(operation: string, statement: string, id: Id): Promise<readonly Row[]> =>
  id ? logged(`workCenterData - ${operation}`, () => BaseDataDbService.query<Row>(statement, [id])) : [];

/** Gives the work centre's lowest element number of type 2, else of type 1, else 1. */
export async function getElementNumberViaWorkCenterAsPromise(serviceCenterId: Id): Promise<number> {
  // Without an id or a matching element `row` is undefined, and the default of 1 applies.
  const [row] = await read<{ ElementNumber: Cell }>(
    'getElementNumberViaWorkCenter',
    ELEMENT_NUMBER,
    serviceCenterId,
  );
  return ParseUtils.parseWithDefault(row?.ElementNumber, 1);
}

/** Gives the tasks of the work centre's check lists, by element and line. */
export const getInspectionTaskViaWorkCenterAsPromise = (
  serviceCenterId: Id,
): Promise<readonly WorkCenterTask[]> => read('getInspectionTaskViaWorkCenter', TASKS, serviceCenterId);

export const getEquipmentMeterAsPromise = (equipmentId: Id): Promise<readonly EquipmentMeterRow[]> =>
  read('getEquipmentMeter', METERS, equipmentId);

/*
 * Holds the services on offer and the checks, materials and operations that belong to them, as
 * rows of linked tables. Most links go by key, through the numbered helpers `service`,
 * `checkList`, `checkResult`, `checkTask` and `other`; a few go by text, so both ends must be
 * spelt alike. A check list has tasks, a task names its result type, and a result type of several
 * choices has its values in a table of its own.
 */
import { electricalSafety, units } from './codes';
import { checkList, checkResult, checkTask, other, product, service } from './keys';
import { mainFacility } from './people';
import { rows, type Tables } from './rows';

/**
 * The numbers 1 to 5 return in `ServiceFacility` below, which counts them itself: a sixth service
 * gets its row there only when that list grows too.
 */
export const services = {
  yearly: service(1),
  repair: service(2),
  inspection: service(3),
  plant: service(4),
  machine: service(5),
} as const;

/** The work centre whose operations begin with a safety check. */
export const workCenter = other(810);

/** What the tasks have in common in their last columns: the kind and unit of the result, and its limits. */
const voltage = ['VOLT', units.volt, units.volt, null, -5, '>=', 5, '<='] as const;
/**
 * Fills the eight columns from `ResultIdentity` to `Operator2`, so the order counts. Here it
 * describes a result from -1 to 6, both included: 6 lies within the limits, 6.1 does not. The null
 * is the expected value, since a range takes its place.
 */
const pressure = ['BAR', units.bar, units.bar, null, -1, '>=', 6, '<='] as const;
/**
 * Fills the four range columns, from `RangeValueFrom` to `Operator2`, for results that have no
 * limits.
 */
const anyValue = [null, null, null, null] as const;

/**
 * In each call of `rows` the first text names the columns and the values follow in that order, so
 * a new column needs a value in every row. `other(801)` is the yearly service at the main
 * facility, and the material and operation rows hang on it. "Safety check" ties the element of the
 * work centre to the first check list, and texts such as "VOLT" tie a task to its result type.
 */
export const serviceRecords: Tables = {
  Service: rows(
    'PrimaryKey Service Description ProductID ServiceCategory ComponentInstalled ShutdownFlag WarrantyCheck',
    [services.yearly, 'YEARLY', 'Yearly service', product(8), 1, 0, 0, 0],
    [services.repair, 'REPAIR', 'Repair', product(8), 1, 0, 0, 0],
    [services.inspection, 'INSPECT', 'Inspection', product(8), 1, 0, 0, 0],
    [services.plant, 'OVERHAUL', 'Overhaul', product(8), 4, 0, 1, 0],
    [services.machine, 'EXCHANGE', 'Exchange of a machine', product(8), 3, 0, 0, 0],
  ),
  ServiceFacility: rows(
    'PrimaryKey ServiceID FacilityID',
    ...[1, 2, 3, 4, 5].map((n) => [other(800 + n), service(n), mainFacility]),
  ),
  ServiceCenterOpElement: rows(
    'PrimaryKey ServiceCenterID ElementNumber ElementType InspectionIdentity',
    [other(811), workCenter, 1, 1, null],
    [other(812), workCenter, 2, 5, 'Safety check'],
  ),
  ServiceMaterial: rows('PrimaryKey ServiceFacilityID ProductNo BasicUnitCode Quantity', [
    other(821),
    other(801),
    'SEAL-12',
    units.piece,
    1,
  ]),
  ProductStructureOperation: rows('PrimaryKey ProductID OperationNumber SeqNo Description', [
    other(831),
    product(71),
    '10',
    10,
    'Change the shaft seal',
  ]),
  ProductStructureMaterial: rows('PrimaryKey ProductStructureOperationID ProductID Quantity SequenceNumber', [
    other(841),
    other(831),
    product(1),
    1,
    10,
  ]),
  ServiceMaterialOperation: rows(
    'PrimaryKey ServiceFacilityID ProductStructureOperationID ProductStructureMaterialID OperationNumber',
    [other(851), other(801), other(831), other(841), '10'],
  ),
  ServiceCheckList: rows(
    'PrimaryKey InspectionIdentity InspectionSkill InspectionSkillCODE',
    [checkList(1), 'Safety check', 'Electrical safety', electricalSafety],
    [checkList(2), 'Yearly check', '', null],
    [checkList(3), 'Valve check', '', null],
    [checkList(4), 'Filter check', '', null],
  ),
  // Result types: 1 a number, 2 a text, 4 one of several choices.
  ServiceCheckListResult: rows(
    'PrimaryKey ResultIdentity Description ResultType NoOfDecimals',
    [checkResult(1), 'VOLT', 'Voltage', 1, 1],
    [checkResult(2), 'YESNO', 'Yes or no', 4, 0],
    [checkResult(3), 'BAR', 'Pressure', 1, 1],
    [checkResult(4), 'TEXT', 'Remark', 2, 0],
    [checkResult(5), 'STATE', 'Condition', 4, 0],
  ),
  ServiceCheckListResultValue: rows(
    'PrimaryKey ServiceCheckListResultID ExpectedValue Name Description',
    [other(861), checkResult(2), 'Yes', 'Yes', 'Yes'],
    [other(862), checkResult(2), 'No', 'No', 'No'],
    [other(863), checkResult(5), 'Good', 'As new', 'As new'],
    [other(864), checkResult(5), 'Worn', 'Still usable', 'Worn, still usable'],
    [other(865), checkResult(5), 'Bad', 'To be replaced', 'To be replaced'],
  ),
  ServiceCheckListTask: rows(
    'PrimaryKey ServiceCheckListID LineNumber Description ResultIdentity ResultUnitCODE UnitCODE ExpectedValue RangeValueFrom Operator1 RangeValueTo Operator2',
    [checkTask(1), checkList(1), 10, 'Voltage at the isolator (5 V at most)', ...voltage],
    [checkTask(2), checkList(1), 20, 'Area secured?', 'YESNO', null, null, 'Yes', ...anyValue],
    [checkTask(3), checkList(2), 10, 'Pressure at the inlet', ...pressure],
    [checkTask(4), checkList(2), 20, 'Noises and vibration, in words', 'TEXT', null, null, null, ...anyValue],
    [checkTask(5), checkList(2), 30, 'Condition of the coupling', 'STATE', null, null, null, ...anyValue],
    [checkTask(6), checkList(3), 10, 'Pressure behind the valve', ...pressure],
    [checkTask(7), checkList(4), 10, 'Pressure behind the filter', ...pressure],
  ),
};

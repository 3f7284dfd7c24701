import type { OpenRecord } from '../OpenRecord';
import { admitStartStop } from './admitStartStop';
import { batchReport, prepareAssignment } from './assignment';
import { replacedWork } from './correction';
import { businessRules, fieldErrors, mandatoryFields, placedEntries } from './formRules';
import { inlineList } from './inlineList';
import { askFarResult, dateInspection, inspectionList } from './inspectionList';
import { correctWork, createWork, orderHasLeft, orderOfWork } from './newAssignment';
import { opportunityRight } from './opportunity';
import { askFarReading, askManyHours, askWarning } from './questions';
import { checkReceipt, onlyNewQuantity, prepareReceipt } from './receipt';
import { beginSave, type SaveEnd, type SaveStep, type StartWork, saveAlone, walk } from './Save';
import { orderBesideReport, unchangedAssignment } from './serviceErrorReport';
import { prepareCost, prepareServiceLine, tieAddress } from './serviceLine';
import { prepareTimeReport } from './timeReport';
import { writeRecord } from './writeRecord';

/** What comes before any write, an upload's too. A list that is being edited is saved in place of the form. */
export const CHECKS: readonly SaveStep[] = [
  inlineList,
  inspectionList,
  orderOfWork,
  mandatoryFields,
  unchangedAssignment,
  placedEntries,
  askWarning,
  fieldErrors,
  businessRules,
  checkReceipt,
  tieAddress,
];

const RECEIPT = [onlyNewQuantity, prepareReceipt]; // the first step empties a time that the second one fills in
/** What each kind of record needs before it is written, by its table. */
const OF_KIND: Readonly<Partial<Record<string, readonly SaveStep[]>>> = {
  // The last step sends the order's number already, so what may refuse the save comes before it.
  ServiceAssignment: [prepareAssignment, replacedWork, orderHasLeft, orderBesideReport],
  ServiceLine: [prepareServiceLine],
  ServiceMiscCostLine: [prepareCost],
  ServiceAssignmentReportedTime: [prepareTimeReport, askManyHours], // hours are typed as 1.30, and judged as 1.5
  ServiceAssignmentElementValue: [dateInspection, askFarResult],
  EquipmentMeter: [askFarReading],
  AsBuiltStructureMeters: [askFarReading],
  PurchaseOrderLine: RECEIPT,
  DistributionOrderLine: RECEIPT,
  PackageLine: [prepareReceipt],
  Opportunity: [opportunityRight],
};

/** What comes before a record is written, on whatever road. */
export const PREPARE: readonly SaveStep[] = [
  batchReport,
  createWork,
  correctWork,
  (save) => walk(save, OF_KIND[save.record.table] ?? []),
];

/** Saves what the screen shows on the device, until a sync point sends it. New work is sent at once. It asks and tells by itself, and never rejects. */
export const saveToCache = (record: OpenRecord, startWork?: StartWork): Promise<SaveEnd> =>
  saveAlone(record, async () =>
    walk(await beginSave(record, startWork, false), [...CHECKS, ...PREPARE, admitStartStop, writeRecord]),
  );

import type { OpenRecord } from '../OpenRecord';
import { admitStartStop } from './admitStartStop';
import { batchReport, prepareAssignment, unchangedAssignment } from './assignment';
import { readRefusal, replacedWork } from './correction';
import { businessRules, fieldErrors, mandatoryFields, placedEntries } from './formRules';
import { inlineList } from './inlineList';
import { askFarResult, dateInspection, inspectionList } from './inspectionList';
import { correctWork, createWork, orderHasLeft, orderOfWork } from './newAssignment';
import { opportunityRight } from './opportunity';
import { askFarReading, askManyHours, askWarning } from './questions';
import { checkReceipt, onlyNewQuantity, prepareReceipt } from './receipt';
import { beginSave, type SaveEnd, type SaveStep, type StartWork, saveAlone, walk } from './Save';
import { orderBesideReport } from './serviceErrorReport';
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

/** What comes before a record is written, on whatever road. Each step acts on its own kind of record only. */
export const PREPARE: readonly SaveStep[] = [
  batchReport,
  createWork,
  correctWork,
  opportunityRight,
  readRefusal,
  prepareServiceLine,
  prepareCost,
  dateInspection,
  prepareTimeReport,
  askManyHours,
  askFarReading,
  askFarResult,
  onlyNewQuantity,
  prepareReceipt,
  prepareAssignment,
  replacedWork,
  orderHasLeft,
  orderBesideReport,
];

/** Saves what the screen shows on the device, until a sync point sends it. New work is sent at once. It asks and tells by itself, and never rejects. */
export const saveToCache = (record: OpenRecord, startWork?: StartWork): Promise<SaveEnd> =>
  saveAlone(record, async () =>
    walk(await beginSave(record, startWork, false), [...CHECKS, ...PREPARE, admitStartStop, writeRecord]),
  );

// What the technician is asked on the way to a save.
import type { RecordOf } from 'tavrin-common/common/records/tables';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { ISSUED_BY_PICK_LIST } from 'tavrin-common/common/validation/awaitedMaterial';
import { doubtAboutReading } from 'tavrin-common/common/validation/meterReading';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { doubtAbout } from 'tavrin-common/ui/controls/number/timeText';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { confirmDoubts } from '../../base/dialogs/confirmDoubts';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import { readMaterialLine } from '../../rules/materialLine';
import { REPORT } from '../../rules/time/reportedTime';
import { asFutureDraft } from '../../rules/time/timeReportFields';
import { ValidationUtils } from '../../rules/ValidationUtils';
import { correctedRequest } from './correction';
import { refuse, type Save, type SaveEnd, type SaveStep, setColumns } from './Save';
import { awaitedBy } from './timeReport';
import { writeRecord } from './writeRecord';

const confirmOrCancel = () => ({
  yes: text('Button_Confirm', 'Confirm'),
  no: text('Button_Cancel', 'Cancel'),
});

/** A line of a picking list that takes back what was reported is kept on the device, also when it was to be uploaded. */
function takesBackPicked({ entities }: Save): boolean {
  const { issueMethod, reportedQty, usedQty } = readMaterialLine(entities);
  return issueMethod === ISSUED_BY_PICK_LIST && reportedQty > usedQty;
}

/** Shows what speaks against a material line, and goes on if the technician wants it all the same. */
export const askWarning: SaveStep = async (save) => {
  const warning = ValidationUtils.warningCheckVoklEntities(save.check);
  if (!warning) return undefined;
  if (warning.kind === 'pickList' && !save.isUpload) return refuse(warning.text);
  const isReturn = save.isUpload ? takesBackPicked(save) : warning.kind === 'return';
  const buttons = isReturn ? confirmOrCancel() : yesOrNo();
  if (!(await ask({ title: text('Label_Warning'), message: warning.text, ...buttons }))) return 'stopped';
  save.isWarningConfirmed = true;
  // The correction of a refused line takes that one's place, a return too.
  if (isReturn && !correctedRequest(save)) save.isUpload = false;
  return undefined;
};

/** Asks about more hours than a day has room for, once they are typed. They may be right. */
export const askManyHours: SaveStep = async ({ record, entities: { [REPORT]: report } }) => {
  const typed = (['LaborRunTimeHrs', 'TravelTimeHrs'] as const).filter((column) =>
    Object.hasOwn(record.changes, `${REPORT}.${column}`),
  );
  const hours = Math.max(0, ...typed.map((column) => ParseUtils.parseFloat(report?.[column])));
  return (await confirmDoubts(doubtAbout(hours))) ? undefined : 'stopped';
};

/** Asks about a meter's reading that may have a digit too many. */
export const askFarReading: SaveStep = async ({ record: { table, changes }, check }) => {
  const doubt = doubtAboutReading(changes[`${table}.LastMeterReadingValue`], check.previousReading);
  return (await confirmDoubts(doubt)) ? undefined : 'stopped';
};

/** Empties these columns of a labour or travel line, which then goes the way of all lines. */
function emptyOfLine(save: Save, emptied: RecordOf<'ServiceLine'>): undefined {
  setColumns(save, 'ServiceLine', emptied);
  save.isSyncPoint = SettingsStore.getTimeReportsTravelLabor();
}

export const reportQuantityOnly = (save: Save): undefined =>
  emptyOfLine(save, { ActualStartDATE: null, ActualFinishDATE: null });

/** A line reports its times or its quantity, never both. */
export async function askDateOrQuantity(save: Save): Promise<SaveEnd | undefined> {
  const isByDate = await ask({
    message: text(
      'MessageBox_TimeReportConfirmation',
      'You have entered both date and time, and quantity. Please choose one to send as input for time rendered.',
    ),
    yes: text('Button_TimeReportViaDate', 'Submit Date and Time'),
    no: text('Button_TimeReportViaQuantity', 'Submit Quantity'),
  });
  if (isByDate === undefined) return 'stopped';
  return isByDate ? emptyOfLine(save, { UsedQty: null }) : reportQuantityOnly(save);
}

/** A draft stays on the device, and is no time for a status change that waits. */
export async function askFutureDraft(save: Save, message: string): Promise<SaveEnd> {
  const staysOpen = text('MessageBox_JobStaysOpen', 'The job stays open until you sign it off again.');
  const question = awaitedBy(save.record) ? `${message} ${staysOpen}` : message;
  if (!(await ask({ message: question, ...confirmOrCancel() }))) return 'stopped';
  const record = { ...save.record, waitingStatusChange: undefined };
  return writeRecord({ ...save, record, entities: asFutureDraft(save.entities) });
}

// The checks of a form's record that need no answer from the technician.
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { fieldsRequired, missingFields } from '../../rules/missingFields';
import { textOf } from '../../rules/RecordCheck';
import { ValidationUtils } from '../../rules/ValidationUtils';
import { askDateOrQuantity, askFutureDraft, reportQuantityOnly } from './questions';
import { refuse, type SaveStep } from './Save';

export const mandatoryFields: SaveStep = () => {
  const names = missingFields();
  return names ? refuse(fieldsRequired(names)) : undefined;
};

/** Names columns as the form does, each once. */
export function labelsOf(columns: readonly string[]): string {
  const groups = DetailStore.getDialog()?.groups;
  const labels = columns.flatMap(
    (name) => DialogUtils.getColumnAttributesFromDialogFilterGroup(groups, name)?.translatedname ?? [],
  );
  return [...new Set(labels)].join(', ');
}

/** Refuses entries that have no place in the record: the save would lose them. Other columns are a link's, and are logged. */
export const placedEntries: SaveStep = () => {
  const columns = DetailStore.getUnplacedColumns();
  const labels = labelsOf(columns);
  if (labels) return refuse(text('MessageBox_EntriesNotSaved', 'These entries cannot be saved:'), labels);
  if (columns.length) LoggerUtils.warn(`[save] The record has no place for ${columns.join(', ')}`);
  return undefined;
};

/** Refuses an inspection value of blanks, and a line whose fields have found errors of their own. */
export const fieldErrors: SaveStep = ({ record, entities, isUpload, isWarningConfirmed }) => {
  if (isUpload || isWarningConfirmed) return undefined;
  const reported = entities.ServiceAssignmentElementValue?.ReportedValue;
  if (reported && !String(reported).trim()) return refuse(fieldsRequired());
  const counts =
    record.table === 'ServiceLine' && IsFeatureEnabled('DisplayEditRelatedColumnsNonStockMaterial');
  const error = counts && DetailStore.refuseFieldError();
  return error ? refuse(error) : undefined;
};

/** Asks the rule of the record's table. What it finds about a time is settled by a question. */
export const businessRules: SaveStep = async (save) => {
  const finding = await ValidationUtils.validateVoklEntities(save.check);
  if (!finding) return undefined;
  const answers = {
    error: () => {
      DetailStore.refuseFields(finding);
      return refuse(textOf(finding, save.check));
    },
    dateOrQuantity: () => askDateOrQuantity(save),
    reportQuantityOnly: () => reportQuantityOnly(save),
    futureDraft: () => askFutureDraft(save, finding.text),
  };
  return answers[finding.kind]();
};

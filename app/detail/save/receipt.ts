// What a save does with goods that were received on a line of an order or a package.
import { EntityUtils } from 'tavrin-common/common/entities/EntityUtils';
import {
  checkForErrorBeforeSubmit,
  checkWarningBeforeSubmit,
} from 'tavrin-common/common/validation/submitRules';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { refuse, type SaveStep } from './Save';

/** Asks about more goods than were ordered, and refuses what cannot be a receipt. Other records have neither. */
export const checkReceipt: SaveStep = async ({ record: { table: mainTableName }, entities }) => {
  const dialog = DetailStore.getDialog();
  const message = checkWarningBeforeSubmit({ entities, mainTableName });
  const buttons = { yes: text('Flag_Yes'), no: text('Flag_No') };
  if (message && !(await ask({ title: text('Label_Warning'), message, ...buttons }))) return 'stopped';
  const error = dialog && checkForErrorBeforeSubmit({ dialog, entities, mainTableName });
  return error ? refuse(error) : undefined;
};

export const prepareReceipt: SaveStep = (save) => {
  const entities = structuredClone(save.entities);
  EntityUtils.overrideEntitiesOnSubmit(entities, save.record.table);
  save.entities = entities;
  return undefined;
};

/*
 * Takes the entities of the open form through three gates: missing fields, a warning that the user
 * may wave through, and an error that stops. Past these the record is copied, adjusted for
 * submitting, cached and sent as a change. An exit before the send yields false, and the send's
 * own outcome decides the rest.
 */
import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { EntityUtils } from 'tavrin-common/common/entities/EntityUtils';
import {
  checkForErrorBeforeSubmit,
  checkWarningBeforeSubmit,
} from 'tavrin-common/common/validation/submitRules';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { cacheRecord, readFormPlace } from '../../rules/cacheRecord';
import { missingFields } from '../../rules/missingFields';
import { hasWritten, refuse } from './saveEnds';

/** Checks the open record and queues it at once, in place of a refused save of it. True: it is stored. */
export async function submitRecord(filterGroupId: string): Promise<boolean> {
  const [mainTableName, dialog] = [DetailStore.getMainTableName(), DetailStore.getDialog()];
  if (!mainTableName || !dialog) return false;
  const missing = missingFields();
  if (missing) return refuse(text('MessageBox_FieldsRequired'), missing);

  // Both are read before the wait for an answer, so the place belongs to the same moment as the
  // entities.
  const [entities, place] = [DetailStore.getCurrentEntities(true), readFormPlace()];
  const warning = checkWarningBeforeSubmit({ entities, mainTableName });
  if (
    warning &&
    !(await ask({
      title: text('Label_Warning'),
      message: warning,
      yes: text('Flag_Yes'),
      no: text('Flag_No'),
    }))
  )
    return false;
  const error = checkForErrorBeforeSubmit({ dialog, entities, mainTableName });
  if (error) return refuse(error);

  // The overrides are written into a copy, which leaves the store's entities as they were if
  // caching yields nothing.
  const submitted = structuredClone(entities);
  EntityUtils.overrideEntitiesOnSubmit(submitted, mainTableName);
  const change = cacheRecord({ place, entities: submitted, filterGroupId });
  if (!change) return false;
  const send =
    mainTableName === 'PackageLine'
      ? EntityActionCreator.updatePackageLineOnly
      : EntityActionCreator.updateEntityMainOnly;
  return hasWritten(await send(change, true));
}

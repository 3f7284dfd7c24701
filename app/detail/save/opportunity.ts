// What a save does with a sales opportunity of a customer.
import { TableIDs } from 'tavrin-common/common/constants';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { text } from 'tavrin-common/ui/kit/text';
import { Security } from '../../base/access/Security';
import { tell } from '../../base/dialogs/ask';
import { isNew, type OpenRecord } from '../OpenRecord';
import type { SaveStep } from './Save';

export const OPPORTUNITY = 'Opportunity';

/** Changing an opportunity takes the right to create one for its customer. Offline, only an upload asks for it. */
export const opportunityRight: SaveStep = async ({ record, isUpload }) => {
  if (isNew(record) || !(record.isOnline || isUpload)) return undefined;
  if (Security.canCreate(record.route.parentSecurityCode, TableIDs.Opportunity)) return undefined;
  await tell(text('MessageBox_InsufficientPermissionError'));
  return 'leave';
};

/** Files an opportunity under the customer from whose list it was opened. */
export function linkOpportunity(change: EntityUpload, record: OpenRecord): EntityUpload {
  if (record.table !== OPPORTUNITY) return change;
  const { P1 } = ParamLocalStorage.getAllParams();
  const entityId = isNew(record) ? change.entityId.toUpperCase() : change.entityId;
  return {
    ...change,
    entityId,
    entityMap: mergeEntityMaps(change.entityMap, {
      [OPPORTUNITY]: { PrimaryKey: entityId, AccountID: P1 ?? undefined },
    }),
    childFilterParams: { P1 },
  };
}

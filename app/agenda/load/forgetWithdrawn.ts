import { assignmentOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isNews } from 'tavrin-common/common/entities/news';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { EntityService } from 'tavrin-common/services/EntityService';
import { isWithoutWord } from 'tavrin-common/services/executor/errorText';
import { SIGNATURE_KINDS } from '../../documents/signatureRecords';
import { COLUMN } from '../columns';
import { type LoadStep, textIn } from './AgendaLoad';

const KINDS = [
  { column: 'customerSignature', records: SIGNATURE_KINDS.customer },
  { column: 'technicianSignature', records: SIGNATURE_KINDS.technician },
] as const;

/** Whether the server still has the signature's record, or doesn't say it. One that refuses to leaves the word to the list. */
const isKept = ({ entityMap }: EntityUploadRecord): Promise<boolean> =>
  EntityService.getFromServer(
    'ServiceAssignmentDocument',
    String(entityMap.ServiceAssignmentDocument?.PrimaryKey),
  ).then(Boolean, isWithoutWord);

/**
 * Forgets the signatures of this device that the office has withdrawn: the list was asked for after they had arrived, their
 * job's row names none, and their record is gone, since the list may lag behind. A row that only the device has says nothing
 * about the office.
 */
export const forgetWithdrawn: LoadStep = async (load) => {
  if (load.areRowsKept) return load;
  for (const { column, records } of KINDS) {
    if (!load.layout.ColumnList.some(({ ColumnName }) => ColumnName === COLUMN[column])) continue;
    const unsigned = load.rows.filter((row) => !row.HasNoFilterContent && !textIn(load, row, column));
    const documents = await LocalCache.getAllCachedEntitiesWithSubfilter(records.document, [], 0);
    for (const document of documents) {
      const isOwn = ({ PrimaryKey }: { readonly PrimaryKey: string }): boolean =>
        StringUtils.equalsIgnoreCase(PrimaryKey, assignmentOf(document));
      if (isNews(document, load.rowsAskedAt) || !unsigned.some(isOwn) || (await isKept(document))) continue;
      await LocalCache.removeEntityUpload(
        String(document.entityMap.ServiceAssignmentDocument?.GUVIdentifier),
      );
      await LocalCache.removeEntityUpload(document.entityId);
    }
  }
  return load;
};

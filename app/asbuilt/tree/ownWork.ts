import { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import { isFailedStatus } from 'tavrin-common/common/constants/syncStatuses';
import type { EntityRecord, EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';

type Work = Pick<EntityUploadRecord, 'entityMap' | 'status'>;

const isRefused = ({ status }: Work): boolean => status === 'QM_SYNC_STOPPED_SINCE_ERROR';

/**
 * Gives the positions with the removals and installations of this device that the server's answer doesn't count. Such a
 * position takes no other, or the office would get two. Once its request was refused, it is as free as the server says.
 */
export function withOwnWork(rows: readonly EntityRecord[], changes: readonly Work[]): EntityRecord[] {
  return rows.map((row) => {
    const isAt = (id: unknown): boolean =>
      Boolean(id) && StringUtils.equalsIgnoreCase(String(id), String(row.AsBuiltStructureID));
    const own = changes.filter(({ entityMap: { AsBuiltRemoveInstall: work } }) =>
      [work?.InstallAsBuiltStructureID, work?.RemovalAsBuiltStructureID].some(isAt),
    );
    const change = own.find((one) => !isRefused(one)) ?? own[0];
    if (!change) return row;
    const isInstallation = isAt(change.entityMap.AsBuiltRemoveInstall?.InstallAsBuiltStructureID);
    const hasFailed = isFailedStatus(change.status);
    return {
      ...row,
      TransactionCode: isInstallation ? AsBuiltTransactionCodes.Install : AsBuiltTransactionCodes.Remove,
      Enabled: isRefused(change) && row.Enabled,
      HasFailed: hasFailed,
      HasPending: !hasFailed,
      Completed: false,
    };
  });
}

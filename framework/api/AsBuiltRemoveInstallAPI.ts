import { queueAndMark } from '../common/cache/queueAndMark';
import { WebApiModes } from '../common/constants';
import type { EntityRecord, EntityUpload } from '../common/records/uploads';
import { RequestError } from '../core/errors';
import { AsBuiltService } from '../services/AsBuiltService';
import { EntityService } from '../services/EntityService';
import type { AsBuiltSelection } from '../stores/AsBuiltRemoveInstallStore';

const text = (value: unknown): string => String(value ?? '');

/** Takes components out of a machine and puts others in. */
export const AsBuiltRemoveInstallAPI = {
  fetchAsBuiltUpdTransType: AsBuiltService.getAsBuiltUpdTransType,

  /** Reads what a new removal or installation on this machine starts with. */
  async fetchDefaultValues(
    mainEquipmentId: string,
  ): Promise<{ registrationNumber: string; warehouseID: string }> {
    const { RegistrationNumber, WarehouseID } = await AsBuiltService.getGetDefaultWarehouse(mainEquipmentId);
    return { registrationNumber: text(RegistrationNumber), warehouseID: text(WarehouseID) };
  },

  /** Resolves when the removal or installation is kept and queued. */
  async saveAsBuiltRemoveInstall(change: EntityUpload): Promise<void> {
    if (!change.entityMap?.AsBuiltRemoveInstall) throw new RequestError('Incorrect arguments');
    await queueAndMark({ ...change, status: 'CACHED_NEW' }, ({ entityMap }, write) =>
      EntityService.updateToQM('AsBuiltRemoveInstall', entityMap.AsBuiltRemoveInstall ?? {}, {
        ...write,
        mode: WebApiModes.SAVE_WITHOUT_CACHE,
      }),
    );
  },

  /** Lists the components that fit the chosen position. "Next" is the assembly that the position belongs to. */
  async fetchAsBuiltListItemsForInstall({
    asBuiltStructure: position,
    serviceAssignment: assignment,
  }: AsBuiltSelection): Promise<readonly EntityRecord[]> {
    return AsBuiltService.getAsBuiltListItemsForInstall({
      NextItemNumber: text(position.ProductNo),
      NextSerialNumber: text(position.SerialNumber),
      Position: text(position.Position),
      WorkOrderNumber: text(assignment.OrderNumber),
      OperationNumber: text(assignment.ServiceAssignmentNumber),
    });
  },
};

import type { EntityRecord } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import type { AsBuiltTransactionTypes } from '../stores/AsBuiltRemoveInstallStore';
import { WebAPIExecutor } from './WebAPIExecutor';

export interface DefaultWarehouse {
  readonly RegistrationNumber: string | null;
  readonly WarehouseID: string | null;
}
export interface WantedComponent {
  readonly NextItemNumber: string;
  readonly NextSerialNumber: string;
  readonly Position: string;
  readonly WorkOrderNumber: string;
  readonly OperationNumber: string;
}

const read = <T>(urlResource: string, data?: object, mode?: ReadMode): Promise<T> =>
  WebAPIExecutor.getRequest({ urlResource, data, zelk: { mode } });

/** What a machine is made of, and the components that are taken out or put in. */
export const AsBuiltService = {
  getAsBuiltData: (equipmentId: string, mode?: ReadMode) =>
    read<readonly EntityRecord[]>('/AsBuiltStructure/Get', { EquipmentID: equipmentId }, mode),
  getAsBuiltStructureMeters: (mainEquipmentId: string) =>
    read<readonly EntityRecord[]>('/AsBuiltStructureMeters/GetSystemLevelMeters', {
      MainEquipmentID: mainEquipmentId,
    }),

  getAsBuiltUpdTransType: () =>
    WebAPIExecutor.getRequest<readonly AsBuiltTransactionTypes[]>({
      urlResource: '/AsBuiltRemoveInstall/GetAsBuiltUpdTransType',
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),
  getGetDefaultWarehouse: (mainEquipmentId: string) =>
    read<DefaultWarehouse>('/AsBuiltRemoveInstall/GetDefaultWarehouse', { MainEquipmentID: mainEquipmentId }),
  getAsBuiltListItemsForInstall: (wanted: WantedComponent) =>
    read<readonly EntityRecord[]>('/AsBuiltRemoveInstall/ListItemsForInstall', wanted),
  getHasPendingTransactions: (mainEquipmentId: string, mode?: ReadMode) =>
    read<boolean>('/AsBuiltRemoveInstall/HasPendingTransactions', { MainEquipmentID: mainEquipmentId }, mode),
};

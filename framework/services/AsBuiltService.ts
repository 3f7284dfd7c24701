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
const readList = <T = EntityRecord>(
  urlResource: string,
  data: object,
  mode?: ReadMode,
): Promise<readonly T[]> => WebAPIExecutor.getList({ urlResource, data, zelk: { mode } });

/** What a machine is made of, and the components that are taken out or put in. */
export const AsBuiltService = {
  getAsBuiltData: (equipmentId: string, mode?: ReadMode) =>
    readList('/AsBuiltStructure/Get', { EquipmentID: equipmentId }, mode),
  getAsBuiltStructureMeters: (mainEquipmentId: string) =>
    readList('/AsBuiltStructureMeters/GetSystemLevelMeters', {
      MainEquipmentID: mainEquipmentId,
    }),

  getAsBuiltUpdTransType: (mode: ReadMode = 'WAIT_UNLESS_KEPT') =>
    WebAPIExecutor.getList<AsBuiltTransactionTypes>({
      urlResource: '/AsBuiltRemoveInstall/GetAsBuiltUpdTransType',
      zelk: { mode },
    }),
  getGetDefaultWarehouse: (mainEquipmentId: string) =>
    read<DefaultWarehouse>('/AsBuiltRemoveInstall/GetDefaultWarehouse', { MainEquipmentID: mainEquipmentId }),
  getAsBuiltListItemsForInstall: (wanted: WantedComponent) =>
    readList('/AsBuiltRemoveInstall/ListItemsForInstall', wanted),
  getHasPendingTransactions: (mainEquipmentId: string, mode?: ReadMode) =>
    read<boolean>('/AsBuiltRemoveInstall/HasPendingTransactions', { MainEquipmentID: mainEquipmentId }, mode),
};

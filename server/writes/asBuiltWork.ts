import type { Store } from '../store/Store';
import type { Fields, StoredRecord } from '../store/Table';

/** The fields of a removal begin with "Removal", those of an installation with "Install". */
export const isInstallation = (change: StoredRecord): boolean => Boolean(change.InstallAsBuiltStructureID);

function mark(
  change: StoredRecord,
  store: Store,
  fieldsOf: (position: StoredRecord) => Fields | undefined,
): undefined {
  const positions = store.table('AsBuiltStructure');
  const position = positions.get(change.InstallAsBuiltStructureID || change.RemovalAsBuiltStructureID);
  if (position) positions.save({ ...fieldsOf(position), PrimaryKey: position.PrimaryKey });
}

/**
 * A position of a machine while one of its components is taken out or put in. The change is booked at once (`Completed`), and
 * a minute later the machine has it.
 */
export const asBuiltWork = {
  begin: (change: StoredRecord, store: Store) =>
    mark(change, store, () => ({
      Enabled: false,
      HasPending: true,
      HasFailed: false,
      Completed: true,
      TransactionCode: isInstallation(change) ? 3 : 2,
    })),
  refuse: (change: StoredRecord, store: Store) => mark(change, store, () => ({ HasFailed: true })),
  giveUp: (change: StoredRecord, store: Store) => mark(change, store, () => ({ HasFailed: false })),
  finish: (change: StoredRecord, store: Store) =>
    mark(change, store, ({ MainEquipmentID, ComponentProductNo, ComponentSerialNumber: before }) => {
      const installed = isInstallation(change)
        ? change.InstallComponentSerialNumber || inStock(store, ComponentProductNo)
        : '';
      moveMeters(store, before, null);
      moveMeters(store, installed, MainEquipmentID);
      noteCondition(store, installed || before, change.Status);
      return {
        ...{ Enabled: true, HasPending: false, Completed: false, TransactionCode: null },
        ComponentSerialNumber: installed,
      };
    }),
};

/** The meters of a piece go with it. */
function moveMeters(store: Store, ComponentSerialNumber: unknown, MainEquipmentID: unknown): void {
  const meters = store.table('AsBuiltStructureMeters');
  for (const { PrimaryKey } of meters.where({ ComponentSerialNumber }))
    meters.save({ PrimaryKey, MainEquipmentID });
}

/** A piece is listed in the condition that it was taken out or put in with. */
function noteCondition(store: Store, SerialNumber: unknown, Status: unknown): void {
  const machines = store.table('Equipment');
  for (const { PrimaryKey } of Status ? machines.where({ SerialNumber }) : [])
    machines.save({ PrimaryKey, Status: Number(Status) });
}

/** The piece that is put in when the change names none. For the demo any piece will do. */
function inStock(store: Store, ProductNo: unknown): unknown {
  const [product] = store.table('Product').where({ ProductNo });
  const pieces = store.table('ProductWarehouse').where({ ProductID: product?.PrimaryKey });
  return pieces.find(({ SerialNumber }) => SerialNumber)?.SerialNumber ?? '';
}

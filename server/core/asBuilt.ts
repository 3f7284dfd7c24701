/*
 * Serves the structure of a machine: its parts, their meters, and what can be installed or
 * removed. Parts and meters are separate tables that share the machine's MainEquipmentID and are
 * matched by the serial number of the component. These routes only read. Whether a removal is
 * under way is told by the flags HasPending and HasFailed on the part, which have to be set
 * elsewhere.
 */
import type { Resources } from '../Demo';
import { asBuiltType } from '../data/keys';
import { rows } from '../data/rows';
import { parameter, requiredParameter } from '../http/input';
import { JoinedRow } from '../lists/JoinedRow';

/**
 * The values stand in the order of the names in the first line, so a new column needs a value at
 * the same place in both rows.
 */
const transactionTypes = rows(
  'PrimaryKey AsBuiltUpdTransTypeCODE AsBuiltUpdTransReasonCODE Status ReferenceOrderCategory',
  [asBuiltType(1), 'REMV', 'WORN', '80', 6],
  [asBuiltType(2), 'INST', 'NEW', '20', 6],
);

/** What a large machine is made of, and which parts may come and go. */
export const asBuilt: Resources = (server, { store }) => {
  const partsOf = (MainEquipmentID: string) => store.table('AsBuiltStructure').where({ MainEquipmentID });
  const metersOf = (MainEquipmentID: string) =>
    store.table('AsBuiltStructureMeters').where({ MainEquipmentID });

  // Joins each part with the first meter that has its serial number. A part without a meter is
  // listed as well; its meter fields are undefined and so drop out of the JSON.
  server.get('/AsBuiltStructure/Get', (c) => {
    const machine = requiredParameter(c, 'EquipmentID');
    const meters = metersOf(machine);
    return c.json(
      partsOf(machine).map((part) => {
        const meter = meters.find((one) => one.ComponentSerialNumber === part.ComponentSerialNumber);
        // The order matters, since later fields replace earlier ones: for a position without a
        // serial number, the product stored in the record is overwritten with null. For a part
        // that has one, the last spread adds nothing.
        return {
          ...part,
          AsBuiltStructureID: part.PrimaryKey,
          ComponentMeter1: meter?.MeterIdentifier,
          Meter1Value: meter?.LastMeterReadingValue,
          // The record of an empty position keeps what fits there.
          ...(!part.ComponentSerialNumber && {
            ComponentProductNo: null,
            ComponentProductName: 'Empty position',
          }),
        };
      }),
    );
  });
  server.get('/AsBuiltRemoveInstall/GetAsBuiltUpdTransType', (c) =>
    c.json([{ AsBuiltUpdTransType: transactionTypes }]),
  );
  // Combines two sources: the number comes from the machine, the warehouse from the signed-in
  // user. An unknown machine gives an empty number, not an error.
  server.get('/AsBuiltRemoveInstall/GetDefaultWarehouse', (c) => {
    const machine = store.table('Equipment').get(requiredParameter(c, 'MainEquipmentID'));
    return c.json({ RegistrationNumber: machine?.SerialNumber ?? '', WarehouseID: c.var.user.WarehouseID });
  });
  server.get('/AsBuiltRemoveInstall/HasPendingTransactions', (c) =>
    c.json(partsOf(requiredParameter(c, 'MainEquipmentID')).some(({ HasPending }) => HasPending === true)),
  );

  /** Lists the parts in stock that have a serial number and fit the position. */
  server.get('/AsBuiltRemoveInstall/ListItemsForInstall', (c) => {
    const position = parameter(c, 'Position');
    // Collects product numbers from the structures of all machines, not just the one at hand: a
    // product fits if some machine has it recorded at this position. Empty positions count too, as
    // their records keep the product. Without a position in the request, every recorded product
    // fits.
    const fitting = new Set(
      store
        .table('AsBuiltStructure')
        .all()
        .filter((part) => !position || part.Position === position)
        .map(({ ComponentProductNo }) => ComponentProductNo),
    );
    // A row of stock holds only keys for product and warehouse, so their names are read through
    // the joined row. Stock without a serial number is left out even if the product fits.
    return c.json(
      store
        .table('ProductWarehouse')
        .all()
        .map((stock) => new JoinedRow(store, 'ProductWarehouse', stock))
        .filter((row) => row.main.SerialNumber && fitting.has(row.value('Product.ProductNo')))
        .map((row) => ({
          ProductNo: row.value('Product.ProductNo'),
          ProductName: row.value('ProductDescription.ProductName'),
          SerialNumber: row.main.SerialNumber,
          // The app shows this as it is, without a label.
          WarehouseIdentifier: row.value('Warehouse.Name'),
          WarehouseID: row.main.WarehouseID,
        })),
    );
  });

  /** Lists the meters of the parts that stay: one whose removal is under way has been read for that. */
  server.get('/AsBuiltStructureMeters/GetSystemLevelMeters', (c) => {
    const machine = requiredParameter(c, 'MainEquipmentID');
    // A failed removal does not count as leaving: the part is still on the machine, so its meter
    // has to be listed again. With HasPending true and HasFailed true, the serial number stays out
    // of this set.
    const leaving = new Set(
      partsOf(machine)
        .filter(({ HasPending, HasFailed }) => HasPending === true && HasFailed !== true)
        .map(({ ComponentSerialNumber }) => ComponentSerialNumber),
    );
    return c.json(
      metersOf(machine)
        .filter((meter) => !leaving.has(meter.ComponentSerialNumber))
        .map((meter) => ({ ...meter, AsBuiltStructureMetersID: meter.PrimaryKey })),
    );
  });

  server.get('/ModelSite/GetPositions', (c) => {
    // Two steps are needed because the request names the site, while positions refer to it by its
    // key.
    const [site] = store.table('ModelSite').where({ ModelSite: requiredParameter(c, 'ModelSite') });
    return c.json(
      store
        .table('ModelSitePosition')
        .where({ ModelSiteID: site?.PrimaryKey })
        .map((place) => ({ ...place, ModelSitePositionID: place.PrimaryKey })),
    );
  });
};

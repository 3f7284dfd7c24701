// Each kind of record on each road to the office. A job's own record is in `corrections.dom.test.ts`.
import { TableIDs, TransactionType } from 'tavrin-common/common/constants';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { elementValue, line, meter, other, request, timeReport } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { inDetail, LISTS } from '../testing/inDetail';

/**
 * The road decides how the record is opened and which button is used: `upload` for an upload and a
 * correction from the log, `save` for the other two. Both corrections begin with a request that
 * already stands on the server.
 */
type Road = 'sync point' | 'upload' | 'correction from its list' | 'correction from the log';
const ALL: readonly Road[] = ['sync point', 'upload', 'correction from its list', 'correction from the log'];
/** Their lists tell of no request. */
const NOT_FROM_LIST = ALL.filter((road) => road !== 'correction from its list');
/**
 * Both of these roads press the upload, so receipts are not tried by way of a plain save here.
 */
const RECEIVING: readonly Road[] = ['upload', 'correction from the log'];
const COST_RECORDS = { UseTkw402MiForMiscCost: true };
const TIME_LINES = { EnhancedTimeReporting: false };

/**
 * The roads are read by their position, `kind[4]`, where the tests are listed, so a new member
 * belongs behind them or that index has to move too.
 */
type Kind = readonly [
  kind: keyof typeof TransactionType,
  table: keyof typeof TableIDs & string,
  key: string,
  typed: EntityRecord,
  roads: readonly Road[],
  list: number,
  features?: Record<string, boolean>,
];
const KINDS: readonly Kind[] = [
  ['ChangeMaterial', 'ServiceLine', line(302), { UsedQty: 1 }, ALL, LISTS.material],
  ['ChangeMiscCost', 'ServiceLine', line(305), { UsedQty: 2 }, ALL, LISTS.costs],
  ['ChangeMiscCost', 'ServiceMiscCostLine', line(351), { UsedQty: 2 }, ALL, LISTS.costRecords, COST_RECORDS],
  ['AddLabor', 'ServiceLine', line(322), { Remark: 'Valve, too' }, ALL, LISTS.labour, TIME_LINES],
  [
    ...(['UpdateTimeTransaction', 'ServiceAssignmentReportedTime', timeReport(1)] as const),
    ...([{ TravelTimeHrs: '1.30' }, ALL, LISTS.time] as const),
  ],
  [
    ...(['UpdateAssignmentMeter', 'EquipmentMeter', meter(1)] as const),
    ...([{ LastMeterReadingValue: 5300 }, NOT_FROM_LIST, LISTS.meters] as const),
  ],
  [
    ...(['ChangeInspection', 'ServiceAssignmentElementValue', elementValue(302)] as const),
    ...([{ ReportedValue: 'Worn' }, NOT_FROM_LIST, LISTS.tasks] as const),
  ],
  ['ChangePOLine', 'PurchaseOrderLine', other(921), { ReportQuantity: 3 }, RECEIVING, 17],
  ['AddDOLine', 'DistributionOrderLine', other(931), { ReportQuantity: 3 }, RECEIVING, 17],
];

// Makes one test for each pair of kind and road: five kinds on four roads, two on three and two on
// two, 30 in all. The whole kind goes along as a third argument, which the title does not print.
test.each(KINDS.flatMap((kind) => kind[4].map((road) => [`${kind[1]} (${kind[0]})`, road, kind] as const)))(
  'what is typed into a %s is at the office, and only then called sent: %s',
  async (_, road, kind) => {
    const [requestKind, table, key, typed, , list, features] = kind;
    const app = await inDetail(3, { features });
    const transactionType = Number(TransactionType[requestKind].Value);
    const isCorrection = road.startsWith('correction');
    // The request has to be on the server before the record is opened, so that the form can find
    // it while loading.
    if (isCorrection)
      app.onServer('ORREXRequestTable').save({
        ...{ PrimaryKey: request(90), TransactionType: transactionType, RequestStatus: 4 },
        ...{ TableID: TableIDs[table], Key: key, ServiceAssignmentID: app.id },
      });
    // These go to the form by a route that is built here, since a correction from the log has to
    // carry its transaction. A plain upload of a receipt takes the same way without one.
    const isForm = road === 'correction from the log' || list === 17;
    if (isForm) {
      const transaction = { isFromTransaction: true, orrexRequestTableId: request(90), transactionType };
      const { layout } = await app.list(list);
      app.goToDetail(
        {
          ...{ mainTableId: TableIDs[table], primaryKey: key },
          ...{ rowLink: layout.RowLink ?? undefined, filterGroupId: layout.FilterGroupID },
          ...(isCorrection && transaction),
        },
        'list',
      );
      await app.load();
    } else await app.open(list, key);
    app.type(table, typed);
    // Agrees in advance to what the save may ask, such as the warning about a material line.
    app.answers.push(true, true);

    app.device.setConnection('none');
    await app[road === 'upload' || road === 'correction from the log' ? 'upload' : 'save']();
    expect(app.told).toEqual([]);
    // Without a connection this attempt can't deliver anything, and the record must not be marked
    // as sent because of it.
    await app.during(app.uploadPendingChanges([app.id]));
    // The `^` binds to `CACHED` alone; `IN_PROGRESS` may stand anywhere in the status.
    expect((await app.stored(key))?.status).toMatch(/^CACHED|IN_PROGRESS/);

    app.device.setConnection('wifi');
    await app.device.advance(180_000);
    // These two arrive in another shape: 1.30 typed as hours and minutes is 1.5 hours, and a
    // reported quantity of 3 is found as a `ReceivedQty` of 3.
    const { TravelTimeHrs, ReportQuantity, ...others } = typed;
    expect(app.onServer(table).get(key)).toMatchObject({
      ...others,
      ...(TravelTimeHrs ? { TravelTimeHrs: 1.5 } : {}),
      ...(ReportQuantity ? { ReceivedQty: ReportQuantity } : {}),
    });
    // A record that is no longer stored on the device counts as sent too.
    expect((await app.stored(key))?.status ?? 'SUCCESS').toMatch(/SUCCESS$/);
    if (isCorrection) expect(app.onServer('ORREXRequestTable').get(request(90))?.RequestStatus).not.toBe(4);
  },
);

test('a receipt has its own time, though the line tells of the last one, which was refused, once its quantity is typed', async () => {
  const app = await inDetail(3);
  const lines = app.onServer('PurchaseOrderLine');
  await app.open(17, other(921));
  app.type('PurchaseOrderLine', { ReportQuantity: 2 });
  const TransactionDATE = app.device.now - 90_001;
  // Saved only after the quantity was typed, so the next load puts the last receipt's time beside
  // an entry that is still open.
  lines.save({ PrimaryKey: other(921), ReportQuantity: 2, TransactionDATE });
  await app.load();
  await app.upload();
  // Strictly later, so a time that was taken over unchanged from the last receipt does not pass.
  expect((await app.stored(other(921)))?.entityMap.PurchaseOrderLine?.TransactionDATE).toBeGreaterThan(
    TransactionDATE,
  );
});

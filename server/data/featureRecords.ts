/*
 * Adds cost and time rows whose tables depend on which features are on. A feature test that fails
 * spreads false, which adds no table at all. The two parts fill different tables, so neither
 * replaces the other.
 */
import type { IsOn } from '../switches/Switchboard';
import { assignment, line, other } from './keys';
import { mara } from './people';
import { productOf } from './products';
import type { At, Tables } from './rows';

const costRecords = (): Tables => ({
  ServiceMiscCostLine: [
    { n: 351, of: 3, product: 'PARKING', MiscCostStatus: 10 },
    { n: 352, of: 3, product: 'TOLL', MiscCostStatus: 30 },
    { n: 451, of: 4, product: 'PARKING', MiscCostStatus: 10 },
  ].map(({ n, of, product, MiscCostStatus }) => {
    const { ProductID, ProductNo, SalesPrice } = productOf(product);
    const reported = { TechnicianCRMUserID: mara, UsedQty: 1, MiscCostStatus };
    return {
      PrimaryKey: line(n),
      ServiceAssignmentID: assignment(of),
      ServiceLineNumber: n % 100,
      ProductID,
      ProductNo,
      SalesPrice,
      ...reported,
    };
  }),
});

/**
 * Fields of the entry are spread last and win over those of the product. The work line runs from
 * 14:00 to 15:30, which agrees with its UsedQty of 1.5; change them together.
 */
const timeLines = (at: At): Tables => ({
  ServiceLine: [
    { n: 321, product: 'TRAVEL', LineType: 4, UsedQty: 0.5 },
    {
      n: 322,
      product: 'WORK',
      LineType: 3,
      UsedQty: 1.5,
      ActualStartDATE: at(-1, '14:00'),
      ActualFinishDATE: at(-1, '15:30'),
    },
  ].map(({ n, product, ...fields }) => ({
    PrimaryKey: line(n),
    ServiceAssignmentID: assignment(3),
    TechnicianCRMUserID: mara,
    ServiceLineNumber: n % 100,
    LineStatus: 90,
    IsComplete: 1,
    ...productOf(product),
    ...fields,
  })),
  ServiceLineAddress: [321, 322].map((n) => ({ PrimaryKey: other(7000 + n), ServiceLineID: line(n) })),
});

/** The costs and times of the scenario, in the tables in which other features keep them. */
export const featureRecords = (at: At, isOn: IsOn): Tables => ({
  ...(isOn('UseTkw402MiForMiscCost') && costRecords()),
  ...(!isOn('EnhancedTimeReporting') && timeLines(at)),
});

import { isNoCost } from 'tavrin-common/common/entities/lineQuantities';
import { validateDecimalPlace } from 'tavrin-common/common/validation/submitRules';
import { extractEntity, type Finding, type RecordCheck, type Rule, refuse, withFigures } from './RecordCheck';

/** A cost's column, the item's column that limits its decimals, and the message. */
const DECIMAL_LIMITS = [
  [
    'SalesPrice',
    'NumberOfPriceDecimals',
    'MessageBox_SalesPriceInvalidOnDecimals',
    'Invalid Sales price input value. Too many decimals.',
  ],
  [
    'CostPrice',
    'NumberOfPriceDecimals',
    'MessageBox_CostPriceInvalidOnDecimals',
    'Invalid Estimated cost input value. Too many decimals.',
  ],
  [
    'UsedQty',
    'NumberOfQuantityDecimals',
    'MessageBox_UsedQtyInvalidOnDecimals',
    'Invalid Used quantity input value. Too many decimals.',
  ],
] as const;

function validateCost({ current, settings }: RecordCheck, table: string): Finding | undefined {
  const [cost, product] = [extractEntity(current, table), extractEntity(current, 'Product')];
  if (isNoCost(cost.UsedQty))
    return refuse(
      'MessageBox_UsedQtyNotEqualZero',
      'Reported value should not be equal to zero.',
      `${table}.UsedQty`,
    );
  if (!settings.limitsCostDecimals) return undefined;
  const broken = DECIMAL_LIMITS.find(([column, limit]) => validateDecimalPlace(cost[column], product[limit]));
  if (!broken) return undefined;
  const [column, limit, key, english] = broken;
  return withFigures(refuse(key, english, `${table}.${column}`), product[limit]);
}

/** Checks a cost that is reported as a service line. */
export const validateMiscCost: Rule = (check) => validateCost(check, 'ServiceLine');
/** Checks a cost that is a record of its own table. */
export const validateServiceMiscCostLine: Rule = (check) => validateCost(check, 'ServiceMiscCostLine');

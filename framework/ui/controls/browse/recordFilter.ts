import type { EntityMap } from '../../../common/records/uploads';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';
import { type Condition, compared, inParentheses, joinedBy, plain } from './conditions';
import { hasJoins } from './joins';

const isBlank = StringUtils.isNullOrEmptyOrNULLString;

/** Reads "Entity.Field" from the record. Where the record has no such entity, its name is the value. */
function read(source: string, record: EntityMap) {
  const [entity = '', field = ''] = source.split('.');
  const isConstant = !record[entity];
  return { entity, field, isConstant, value: isConstant ? entity : record[entity]?.[field] };
}

/** A comparison with a value of the record, or with SQL of the definition's own. Undefined: the value is blank. */
function conditionOf(start: string, source: string, record: EntityMap): Condition | undefined {
  const { entity, value } = read(source, record);
  if (/^(is null|is not null|date\(\))$/i.test(entity) || entity.includes('IN '))
    return plain(`${start} ${source}`);
  if (entity === '') return compared(start, '');
  return isBlank(value) ? undefined : compared(start, value);
}

/** `Ftr` as one text: "Table.Column=Entity.Field". */
function singleFilter(data: UserDefinedData, record: EntityMap): Condition | undefined {
  const [column, source = ''] = listOf(data.Ftr)[0]?.split('=') ?? [];
  const { value, isConstant } = read(source, record);
  return isBlank(value) || (isConstant && hasJoins(data)) ? undefined : compared(`${column}=`, value);
}

/** A line of material without a warehouse or location is offered what has none either. */
const PLACE_FIELDS = ['WarehouseID', 'WarehouseLocationID'];
function isMaterialLine(record: EntityMap): boolean {
  const lineType = ParseUtils.parseInt(record.ServiceLine?.LineType);
  return lineType >= 10 && lineType <= 13;
}

/** `Ftr` as a list, with the sources of its values in `Val` and the operators between them in `Op`. */
export function multiFilter(data: UserDefinedData, record: EntityMap): Condition | undefined {
  if (!isMultiFilter(data)) return undefined;
  const [sources, operators] = [listOf(data.Val), listOf(data.Op)];
  const [firstOperator = ''] = operators;
  /** The places of conditions that go together with their operators. */
  const skipped: number[] = [];
  const conditions = listOf(data.Ftr).flatMap((start, place) => {
    const source = sources[place] ?? '';
    const condition = conditionOf(start, source, record);
    if (condition) return condition;
    const isNull = plain(`${start.replace('=', '')} IS NULL`);
    if (firstOperator !== 'AND') return firstOperator === 'OR' ? isNull : [];
    const { entity, field } = read(source, record);
    if (entity === 'ServiceLine' && isMaterialLine(record)) return PLACE_FIELDS.includes(field) ? isNull : [];
    skipped.push(place);
    return [];
  });
  if (!conditions.length) return undefined;

  const left = operators.filter((_, place) => !skipped.includes(place));
  if (skipped.some((place) => place >= operators.length)) left.pop();
  if (conditions.length !== left.length + 1) return joinedBy(firstOperator, conditions);
  return conditions.reduce((all, next, place) => inParentheses(joinedBy(left[place - 1] ?? '', [all, next])));
}
export const isMultiFilter = ({ Ftr, Op }: UserDefinedData): boolean => listOf(Ftr).length > 1 && Boolean(Op);

/** `BTreeFilter`: nodes `{ Op, Left, Right }` over leaves `{ Ftr, Val }`. A leaf with a blank value drops out. */
function treeFilter(node: unknown, record: EntityMap): Condition | undefined {
  const { Op, Left, Right, Ftr, Val }: UserDefinedData = Object(node);
  if (Op === undefined)
    return typeof Ftr === 'string' && typeof Val === 'string' ? conditionOf(Ftr, Val, record) : undefined;
  if (!/^(and|or)$/i.test(String(Op))) return undefined;
  const sides = [Left, Right].flatMap((side) => treeFilter(side, record) ?? []);
  return sides.length ? inParentheses(joinedBy(String(Op), sides)) : undefined;
}

/** What narrows the list of a browse field to the rows that go with the open record; undefined: all rows. */
export function recordFilter(data: UserDefinedData, record: EntityMap): Condition | undefined {
  if (!hasJoins(data) && !data.Ftr) return undefined;
  if (data.BTreeFilter) return treeFilter(data.BTreeFilter, record);
  return isMultiFilter(data) ? multiFilter(data, record) : singleFilter(data, record);
}

import { convertIfColumnNameIsPrimaryKey, splitColumnName } from '../entities/entityMaps';
import { compareValues } from '../lists/compareValues';
import type { DialogTrigger, TriggerSetterMap } from '../records/dialogs';
import type { EntityMap } from '../records/uploads';

/** Pending changes by "Table.Column". */
type Changes = Readonly<Record<string, unknown>>;

const isNothing = (value: unknown): boolean => value === undefined || value === null || value === '';

/**
 * The operators of a trigger's condition. A missing value equals an empty one only, and is neither greater nor less
 * than anything.
 */
export const CONDITION_OPERATORS: Readonly<Record<string, (value: unknown, given: unknown) => boolean>> = {
  equal: isEqual,
  notequal: (value, given) => !isEqual(value, given),
  greaterthan: (value, given) => !isNothing(value) && compareValues(value, given) > 0,
  lessthan: (value, given) => !isNothing(value) && compareValues(value, given) < 0,
  greaterthanorequal: (value, given) => !isNothing(value) && compareValues(value, given) >= 0,
  lessthanorqual: (value, given) => !isNothing(value) && compareValues(value, given) <= 0,
  isnull: isNothing,
  isnotnull: (value) => !isNothing(value),
};
function isEqual(value: unknown, given: unknown): boolean {
  if (isNothing(value) || isNothing(given)) return isNothing(value) && isNothing(given);
  return compareValues(value, given) === 0;
}

function currentValue(column: string, entities: EntityMap, changes: Changes): unknown {
  const key = convertIfColumnNameIsPrimaryKey(column);
  if (Object.hasOwn(changes, key)) return changes[key];
  const [table, name] = splitColumnName(key);
  return entities[table]?.[name];
}

function holds({ operator, conditions }: DialogTrigger, entities: EntityMap, changes: Changes): boolean {
  const results = conditions.map(
    ({ column, operator: compare, value }) =>
      CONDITION_OPERATORS[compare]?.(currentValue(column, entities, changes), value) ?? false,
  );
  return operator === 'or' ? results.includes(true) : !results.includes(false);
}

function settersOf(triggers: readonly DialogTrigger[]): TriggerSetterMap {
  const map: TriggerSetterMap = { group: [], section: [], column: [] };
  for (const { type, id = '', name = '', action, value } of triggers.flatMap(({ setters }) => setters)) {
    if (type === 'column') map.column.push({ name, action, value });
    else if (Object.hasOwn(map, type)) map[type].push({ id: id.toUpperCase(), action });
  }
  return map;
}

type Triggers = readonly DialogTrigger[];

const evaluate = (triggers: Triggers, event: DialogTrigger['event'], entities: EntityMap): TriggerSetterMap =>
  settersOf(triggers.filter((trigger) => trigger.event === event && holds(trigger, entities, {})));

/** Turns a form's triggers into what they order for the values that it holds. */
export const DialogTriggerEvaluator = {
  generateSetterMapForOnLoad: (triggers: Triggers, entities: EntityMap): TriggerSetterMap =>
    evaluate(triggers, 'onload', entities),
  generateSetterMapForPostCommit: (triggers: Triggers, entities: EntityMap): TriggerSetterMap =>
    evaluate(triggers, 'postcommit', entities),

  /**
   * Gives the setters of only those triggers with a column that has changed since `before`. Otherwise a trigger that
   * sets a value would set it again after every key, also over what the technician has just typed there.
   */
  generateSetterMapForOnChange(
    triggers: Triggers,
    entities: EntityMap,
    changes: Changes,
    before: Changes,
  ): TriggerSetterMap {
    const isChanged = ({ column }: { column: string }): boolean => {
      const key = convertIfColumnNameIsPrimaryKey(column);
      return Object.hasOwn(before, key) !== Object.hasOwn(changes, key) || before[key] !== changes[key];
    };
    const concerned = triggers.filter(
      ({ event, conditions }) => event === 'onchanged' && (!conditions.length || conditions.some(isChanged)),
    );
    return settersOf(concerned.filter((trigger) => holds(trigger, entities, changes)));
  },
};

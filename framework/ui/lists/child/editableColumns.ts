import { IsFeatureEnabled } from '../../../common/facts/features';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import type { EditableColumn } from '../rowTypes';

const nameIn = (value: unknown): string | undefined =>
  typeof value === 'string' && !StringUtils.isNullOrEmptyOrNULLString(value) ? value : undefined;

/**
 * Reads the edited columns from a list field's `Col`, each with the column that `ReadOnlyRightColumn` has in the same
 * place. Only where costs are reported is there a list of them.
 */
export function editableColumnsOf(
  rules: UserDefinedData | null | undefined,
): EditableColumn | EditableColumn[] | undefined {
  const beside = [rules?.ReadOnlyRightColumn].flat();
  const columns = [rules?.Col].flat().flatMap((name, place) => {
    const columnName = nameIn(name);
    return columnName ? { columnName, readOnlyColumnName: nameIn(beside[place]) } : [];
  });
  return Array.isArray(rules?.Col) && IsFeatureEnabled('MiscCostReporting') ? columns : columns[0];
}

import { isNumeric } from '../../../common/utils/ParseUtils';
import type { ListQuery } from '../../../stores/basedata/listQueries';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';

/** The fields of the signed-in user that a statement can ask for. */
export type StatementUser = Readonly<Partial<Record<'FacilityID' | 'LanguageID' | 'WarehouseID', unknown>>>;

/** A text in quotes; a comment or a quoted name; or a placeholder that stands by itself. */
const PIECES = /'((?:[^']|'')*)'|--[^\n]*|\/\*.*?\*\/|"(?:[^"]|"")*"|`[^`]*`|\[[^\]]*\]|\{(\d+)\}/gs;
const PLACEHOLDER = /\{(\d+)\}/g;

/** A name that is unknown or has no value gives an empty text, so that the others keep their places. */
function valuesOf(names: unknown, parentPrimaryKey: string, user: StatementUser | undefined): string[] {
  const known: Readonly<Record<string, unknown>> = {
    parentprimarykey: parentPrimaryKey,
    'currentuser.facilityid': user?.FacilityID,
    'currentuser.languageid': user?.LanguageID,
    'currentuser.warehouseid': user?.WarehouseID,
  };
  return (Array.isArray(names) ? names : []).map((name) => String(known[String(name).toLowerCase()] || ''));
}

/**
 * The statement of a field's definition with its values bound, or undefined without one. Definitions write "{0}" as if
 * the value were pasted in: alone, in quotes, or within a longer text such as '%{0}%'. Each becomes a "?", so no value
 * can change what the statement does. That it only reads, and only base data, is checked where it is run.
 */
export function statementOf(
  definition: UserDefinedData | null | undefined,
  parentPrimaryKey: string,
  user: StatementUser | undefined,
): ListQuery | undefined {
  if (typeof definition?.sql !== 'string') return undefined;
  const given = valuesOf(definition.params, parentPrimaryKey, user);
  const values: (string | number)[] = [];

  function inQuotes(content: string): string {
    const before = values.length;
    const bound = content.replace(PLACEHOLDER, (placeholder, place: string) => {
      const value = given[Number(place)];
      if (value === undefined) return placeholder;
      values.push(value);
      return "' || ? || '";
    });
    if (values.length === before) return `'${content}'`;
    // A "?" alone can be looked up in an index.
    return bound === "' || ? || '" ? '?' : `('${bound}')`;
  }
  const sql = definition.sql.replace(PIECES, (piece, content?: string, place?: string) => {
    if (content !== undefined) return inQuotes(content);
    const value = place === undefined ? undefined : given[Number(place)];
    if (value === undefined) return piece;
    values.push(isNumeric(value) ? Number(value) : value);
    return '?';
  });
  return { sql, values };
}

import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import type { HistoryField } from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { text } from 'tavrin-common/ui/kit/text';

/** A labelled value as the screen shows it. */
export interface Cell {
  readonly label: string;
  readonly value: string;
  readonly isMultiline?: boolean;
}
/** Cells under a heading; they stand two in a row. */
export interface Block {
  readonly heading?: string;
  readonly cells: readonly Cell[];
}
/** Fields by name, each with the key of its label. The server may leave out any part of that. */
export type Fields = Readonly<Record<string, unknown>>;

export function fieldOf(fields: Fields, name: string): HistoryField {
  const field = fields[name];
  const { StringKey, Value }: { StringKey?: unknown; Value?: unknown } =
    typeof field === 'object' && field !== null ? field : {};
  return { StringKey: String(StringKey ?? ''), Value: String(Value ?? '') };
}

/** Makes cells of these fields. A field that carries no key has no label, whatever the fallback. */
export function cellsOf(fields: Fields) {
  const read = (name: string): string => fieldOf(fields, name).Value;
  function cell(name: string, fallback: string, value = read(name)): Cell {
    const { StringKey } = fieldOf(fields, name);
    return { label: StringKey && text(StringKey, fallback), value };
  }
  const multiline = (...args: Parameters<typeof cell>): Cell => ({ ...cell(...args), isMultiline: true });
  return {
    read,
    cell,
    multiline,
    date: (name: string, fallback: string): Cell =>
      cell(
        name,
        fallback,
        DateUtils.utcDateTimeToLocalDateTime(read(name), 6, '', true) ||
          text('Label_NoDateAndTimeHint', 'No Date and Time Specified'),
      ),
    /** The fields `name`1 and `name`2 as the two lines of one cell. */
    lines: (name: string, fallback: string): Cell =>
      multiline(`${name}1`, fallback, `${read(`${name}1`)}\n${read(`${name}2`)}`.trim()),
  };
}

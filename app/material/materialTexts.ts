import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { writtenNumber } from 'tavrin-common/common/utils/writtenNumber';
import { text } from 'tavrin-common/ui/kit/text';

export const LINE_TYPES = [10, 11, 12, 13] as const;
export type LineType = (typeof LINE_TYPES)[number];

export function getLineTypeDesc(lineType: unknown): string {
  const known = LINE_TYPES.find((type) => type === Number(lineType));
  return known ? text(`Label_LineType${LINE_TYPES.indexOf(known)}`) : 'N/A';
}

export const shown = (value: unknown): string => String(value ?? '');
/** What is known of a piece and where it comes from: "Hoist unit | HO-0002 | VAN-01". */
export const joined = (...texts: readonly unknown[]): string => texts.map(shown).filter(Boolean).join(' | ');
/** A quantity as the field beside it writes it. */
export const quantityText = (quantity: unknown): string => writtenNumber(quantity);

/** The short name of a unit, by the key of its code; empty for one that is not among the codes. */
export const unitText = (key: unknown, units: readonly EntityRecord[]): string =>
  shown(units.find(({ PrimaryKey }) => PrimaryKey === key)?.GlobalCodeId);

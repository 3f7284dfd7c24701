import { splitColumnName } from '../../../common/entities/entityMaps';
import type { EntityRecord } from '../../../common/records/uploads';
import { StringUtils } from '../../../common/utils/StringUtils';

export interface Chapter {
  readonly codeId: string;
  readonly title: string;
  /** The field's own name, a point and the code. */
  readonly controlName: string;
  /** The chapter's notes as base64. */
  readonly value: unknown;
}

/** A notebook is one text, or a list with a record for each chapter that has one. */
export const notesIn = (value: unknown): readonly EntityRecord[] | undefined =>
  Array.isArray(value) ? value : undefined;

/** The chapters of a notebook by their titles, the record's default chapter first. */
export function chaptersOf(
  controlName: string,
  value: unknown,
  codes: readonly EntityRecord[],
  defaultCodeId?: string,
): Chapter[] {
  const codeColumn = `${splitColumnName(controlName)[0]}CODE`;
  const rank = ({ codeId }: Chapter): number => (StringUtils.equalsIgnoreCase(codeId, defaultCodeId) ? 0 : 1);
  return codes
    .map(({ PrimaryKey, Description }) => ({
      codeId: String(PrimaryKey),
      title: String(Description ?? ''),
      controlName: `${controlName}.${PrimaryKey}`,
      value: notesIn(value)?.find((note) => note[codeColumn] === PrimaryKey)?.Notebook,
    }))
    .sort((a, b) => rank(a) - rank(b) || a.title.localeCompare(b.title));
}

import { CodeDisplayOptions, Constants } from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { EntityRecord } from '../../../common/records/uploads';
import { codeWithName } from '../../../common/utils/codeWithName';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import type { DropdownEntry } from '../../kit/fields/fieldTypes';
import { text } from '../../kit/text';
import { isSameKey } from '../recordValues';

export interface CodeEntry extends DropdownEntry {
  /** The code's primary key; null in the empty entry. */
  value: string | null;
  inactive: '0' | '1';
  globalCodeId: string;
}
export const NO_CODE: CodeEntry = { value: null, description: '', inactive: '0', globalCodeId: '' };

const DISPLAY_FORMS: Readonly<Record<number, (code: string, description: string) => string>> = {
  [CodeDisplayOptions.GlobalCodeOnly]: (code, description) => code || description,
  [CodeDisplayOptions.DescriptionOnly]: (code, description) => description || code,
};

/** A code in words: its short form, its description, or both. */
export function populateCodeDisplayOptions(
  globalCodeId: unknown,
  description: unknown,
  option: unknown,
): string {
  const [short, long] = [String(globalCodeId ?? '').trim(), String(description ?? '').trim()];
  return DISPLAY_FORMS[ParseUtils.parseInt(option)]?.(short, long) ?? codeWithName(short, long);
}

/** Competitors and technicians are known by their names. */
const showsNames = (controlName: string): boolean =>
  Constants.COMPETITOR_COLUMN_LIST.some((name) => name === controlName) ||
  controlName.endsWith('.TechnicianCRMUserID');

/** The codes of a group by their texts. A group's blank code is none of them. */
export function codeEntries(controlName: string, codes: readonly EntityRecord[]): CodeEntry[] {
  const hasOptions = IsFeatureEnabled('CodeDisplayOptions');
  const optionOf = (code: EntityRecord): unknown =>
    showsNames(controlName) ? CodeDisplayOptions.DescriptionOnly : hasOptions && code.FlagField;
  return codes
    .map(
      (code): CodeEntry => ({
        value: String(code.PrimaryKey),
        description: populateCodeDisplayOptions(code.GlobalCodeId, code.Description, optionOf(code)),
        inactive: Number(code.Inactive) === 1 ? '1' : '0',
        globalCodeId: String(code.GlobalCodeId ?? ''),
      }),
    )
    .filter(({ description }) => description)
    .sort((a, b) => a.description.localeCompare(b.description));
}

export const entryOf = (entries: readonly CodeEntry[], value: unknown): CodeEntry | undefined =>
  entries.find((entry) => isSameKey(entry.value, value));

/** A chosen code that could not be chosen again stands in parentheses. */
export const markedIfRetired = (entry: CodeEntry, offered: readonly CodeEntry[]): CodeEntry =>
  offered.includes(entry) ? entry : { ...entry, description: `(${entry.description})` };

const SHUTDOWN_TEXTS: Readonly<Record<string, readonly [key: string, fallback: string]>> = {
  0: ['Flag_No', 'No'],
  1: ['Flag_Yes', 'Yes'],
};

/** What a combo box shows while it is only read. The number 0 is no code, except as the status of a cost. */
export function lockedCodeText(controlName: string, value: unknown, entries: readonly CodeEntry[]): string {
  if (
    controlName === 'ServiceOrderHead.ShutdownFlag' &&
    IsFeatureEnabled('DisplayShutdownFlagInAssignmentDetails')
  ) {
    const words = SHUTDOWN_TEXTS[String(value)];
    return words ? `${value} - ${text(...words)}` : '';
  }
  if (value === 0 && controlName !== 'ServiceMiscCostLine.MiscCostStatus') return '';
  return entryOf(entries, value)?.description ?? '';
}

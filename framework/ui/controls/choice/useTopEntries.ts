/*
 * Puts the codes picked earlier in a combo box above its list. A lookup first drops inactive
 * choices and then reads the recent ones, and each is matched against the entries offered now, so
 * one that is no longer offered falls out. Remembering a pick stores it before it raises a
 * counter; as the counter is part of the lookup's key, the next read finds the new choice.
 */
import { useState } from 'react';
import type { EntityRecord } from '../../../common/records/uploads';
import { dropInactiveChoices, readRecentChoices } from '../../kit/fields/recentChoices';
import { rememberChoice } from '../rememberChoice';
import { useLookup } from '../useLookup';
import { type CodeEntry, entryOf } from './codeEntries';
import { RESPONSIBLE_COLUMN } from './listedUsers';

const WITHOUT_FAVOURITES: readonly string[] = [
  RESPONSIBLE_COLUMN,
  'AsBuiltRemoveInstall.AsBuiltUpdTransTypeID',
  'AsBuiltRemoveInstall.Status',
  'ServiceAssignmentReportedTime.TimeReportLineType',
  'ServiceAssignmentReportedTime.InjuryFreeFlag',
  'ServiceLine.MiscCostStatus',
  'ServiceMiscCostLine.MiscCostStatus',
];

/** The codes chosen before in a combo box, as far as they are still offered and with their texts of today. */
export function useTopEntries(
  controlName: string,
  codes: readonly EntityRecord[],
  offered: readonly CodeEntry[],
  isEditable: boolean,
) {
  const [choices, setChoices] = useState(0);
  const recent = useLookup(isEditable && choices, async () => {
    // Columns in the list above yield no recent choices, so their top entries stay empty.
    if (!isEditable || WITHOUT_FAVOURITES.includes(controlName)) return undefined;
    await dropInactiveChoices(codes);
    return readRecentChoices(controlName);
  });
  return {
    topEntries: (recent ?? []).flatMap(({ value }) => entryOf(offered, value) ?? []),
    async remember(entry: CodeEntry): Promise<void> {
      await rememberChoice(controlName, entry);
      setChoices((count) => count + 1);
    },
  };
}

/*
 * Finds where a wanted control stands in a form, as indexes of tab, section and field, by
 * comparing field type and table name.
 */
import { splitColumnName } from '../../../common/entities/entityMaps';
import type { DialogDefinition } from '../../../common/records/dialogs';
import type { ControlToFind } from '../detailProps';
import type { ControlLocation } from '../formTypes';
import { isUsualGroup } from './tabs';

const FIRST_FIELD = { groupIndex: 0, sectionIndex: 0, fieldsIndex: 0 };

/** Where the last field of that type and table stands; null for a form without notes. */
export function findControl(dialog: DialogDefinition, wanted?: ControlToFind): ControlLocation | null {
  const hasNotes = dialog.subtables.table.some((table) => table['@attributes'].name.includes('Notebook'));
  if (!wanted || !hasNotes) return null;
  // Groups are filtered before they are counted, so a quick-entry tab in front does not shift
  // groupIndex.
  const matches = dialog.groups.group
    .filter(isUsualGroup)
    .flatMap(({ section }, groupIndex) =>
      section.flatMap(({ fields }, sectionIndex) =>
        fields.field.flatMap(({ '@attributes': { type, name } }, fieldsIndex) =>
          type === wanted.fieldType && splitColumnName(name)[0] === wanted.controlName
            ? { groupIndex, sectionIndex, fieldsIndex }
            : [],
        ),
      ),
    );
  // Without a match the first position is given, so the result need not point at a field of the
  // wanted type.
  return { ...(matches.at(-1) ?? FIRST_FIELD), defaultNotebook: wanted.defaultNotebook };
}

import type { Form, Group, Trigger } from '../../forms/formXml';
import { other } from '../keys';

/** The `InternalStatus` that clients put into an assignment whose form is filled in for several → the tab it keeps. */
const BATCH_TABS = { 4: 'Service report', 5: 'Inspection' };

type Setter = Trigger['set'][number];

/** A batch report cannot be saved for an assignment that has no repair notes. */
const NEEDS_NOTES: Setter = {
  type: 'column',
  name: 'ServiceRepairNotebook.TextData',
  action: 'makemandatory',
};

/** Gives an assignment's tabs with the triggers that leave only one of them for a batch. */
export function withBatchTabs(tabs: readonly Group[]): Pick<Form, 'groups' | 'triggers'> {
  const groups = tabs.map((tab, index) => ({ ...tab, id: tab.id ?? other(2500 + index) }));
  const triggers = Object.entries(BATCH_TABS).map(
    ([value, kept]): Trigger => ({
      event: 'onload',
      when: { column: 'ServiceAssignment.InternalStatus', operator: 'equal', value },
      set: [
        ...groups.map(
          ({ id, title }): Setter => ({ type: 'group', id, action: title === kept ? 'enable' : 'hide' }),
        ),
        ...(kept === 'Service report' ? [NEEDS_NOTES] : []),
      ],
    }),
  );
  return { groups, triggers };
}

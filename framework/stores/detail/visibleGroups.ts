import type { DialogDefinition, DialogGroup, DialogTriggeredMap } from '../../common/records/dialogs';

/** The tabs of a form, in its order; the stored tab index counts these. */
export function visibleGroups(
  dialog: Pick<DialogDefinition, 'groups'> | null | undefined,
  map: DialogTriggeredMap | null | undefined,
): DialogGroup[] {
  const hidden = new Set(map?.group.filter(({ visible }) => !visible).map(({ id }) => id));
  return (dialog?.groups.group ?? []).filter(
    (group) => !group.hidden && !hidden.has(group['@attributes'].id.toUpperCase()),
  );
}

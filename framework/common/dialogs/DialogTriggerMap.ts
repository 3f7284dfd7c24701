import type { DialogDefinition, DialogField, DialogTriggeredMap, TriggerSetterMap } from '../records/dialogs';

type GroupEntry = DialogTriggeredMap['group'][number];
type SectionEntry = DialogTriggeredMap['section'][number];
type ColumnEntry = DialogTriggeredMap['column'][number];
type ColumnSetter = TriggerSetterMap['column'][number];

const GROUP_ACTIONS: Readonly<Record<string, Partial<GroupEntry>>> = {
  show: { visible: true },
  hide: { visible: false },
  enable: { enabled: true },
  disable: { enabled: false },
};
const SECTION_ACTIONS: Readonly<Record<string, Partial<SectionEntry>>> = {
  show: { visible: true },
  hide: { visible: false },
};
const COLUMN_ACTIONS: Readonly<Record<string, (setter: ColumnSetter) => Partial<ColumnEntry>>> = {
  show: () => ({ visible: true }),
  hide: () => ({ visible: false }),
  enable: () => ({ enable: true }),
  disable: () => ({ enable: false }),
  makemandatory: () => ({ mandatory: true }),
  removemandatory: () => ({ mandatory: false }),
  clearvalue: () => ({ clearValue: true, setValue: false }),
  setvalue: ({ name, value }) => ({ setValue: true, value, columnToSet: name }),
};

/** An item that no setter names gets no entry: it behaves as the form says. */
function apply(map: DialogTriggeredMap, groups: DialogDefinition['groups'], setters: TriggerSetterMap): void {
  for (const { '@attributes': attributes, section: sections } of groups.group) {
    const id = attributes.id.toUpperCase();
    for (const { action } of setters.group.filter((setter) => setter.id === id)) {
      Object.assign(
        entryOf(map.group, (one) => one.id === id, { id, visible: true, enabled: false }),
        GROUP_ACTIONS[action],
      );
    }
    if (map.group.find((one) => one.id === id)?.visible === false) continue; // and so is all that it holds
    for (const section of sections) {
      const sectionId = section['@attributes'].id.toUpperCase();
      for (const { action } of setters.section.filter((setter) => setter.id === sectionId)) {
        Object.assign(
          entryOf(map.section, (one) => one.id === sectionId, { id: sectionId, visible: true }),
          SECTION_ACTIONS[action],
        );
      }
      if (!setters.column.length) continue; // as after most keys
      for (const field of section.fields.field) applyToField(map, field, setters.column);
    }
  }
}

function applyToField(
  map: DialogTriggeredMap,
  { '@attributes': { name, mandatory } }: DialogField,
  setters: readonly ColumnSetter[],
): void {
  for (const setter of setters.filter((one) => one.name === name)) {
    const entry = entryOf(map.column, (one) => one.name === name, {
      name,
      visible: true,
      enable: true,
      mandatory: Number(mandatory) > 0,
      clearValue: false,
    });
    Object.assign(entry, COLUMN_ACTIONS[setter.action]?.(setter));
  }
}

function entryOf<T>(list: T[], isIt: (entry: T) => boolean, fresh: T): T {
  const found = list.find(isIt);
  if (found) return found;
  list.push(fresh);
  return fresh;
}

const emptyMap = (): DialogTriggeredMap => ({ group: [], section: [], column: [] });

/** A map of its own, which nobody shares. */
export function makeTriggeredMap(
  groups: DialogDefinition['groups'],
  setters: TriggerSetterMap,
): DialogTriggeredMap {
  const map = emptyMap();
  apply(map, groups, setters);
  return map;
}

let shared: DialogTriggeredMap | null = null;

/** What the triggers of the open form have made of its groups, sections and fields so far. */
export const DialogTriggerMap = {
  /** Later setters win, field by field; what they don't name stays as it was. */
  setupDialogTriggeredMap(groups: DialogDefinition['groups'], setters: TriggerSetterMap): void {
    shared ??= emptyMap();
    apply(shared, groups, setters);
  },
  getDialogTriggeredMap: (): DialogTriggeredMap | null => shared,
  clearDialogTriggerMap(): void {
    shared = null;
  },
  /** An order to set or clear a value is for once: the next evaluation begins without. */
  removeColumnSetterFromTriggerMap(): void {
    for (const entry of shared?.column ?? []) {
      delete entry.setValue;
      delete entry.clearValue;
    }
  },
};

import { convertIfColumnNameIsPrimaryKey } from '../../../common/entities/entityMaps';
import type { DialogSection } from '../../../common/records/dialogs';
import { FormField, type FormState } from './FormField';
import { fieldDescriptor } from './fieldDescriptor';
import type { TabInfo } from './tabs';

export interface ShownSection {
  readonly section: DialogSection;
  readonly index: number;
  readonly fields: readonly FormField[];
}

/** A chapter of notes is changed as "Table.Column.<code>", and belongs to the field "Table.Column". */
const columnOf = (key: string): string => key.split('.', 2).join('.');

/** The sections and fields of the tab that shows. A change to the record looks only at the fields that it can concern. */
export class ShownTab {
  readonly tab: TabInfo;
  readonly #sections: readonly ShownSection[];
  readonly #fields: readonly FormField[];
  readonly #followers: readonly FormField[];
  readonly #byColumn = new Map<string, FormField[]>();
  /** What the triggers had made of each column when it was drawn last. Their map changes in place. */
  readonly #triggered = new Map<string, string>();
  #form: FormState;

  constructor(tab: TabInfo, form: FormState) {
    const { section: sections } = tab.group;
    const isAlone = sections.flatMap(({ fields }) => fields.field).length === 1;
    this.tab = tab;
    this.#form = form;
    this.#sections = sections.map((section, dataSectionIndex) => ({
      section,
      index: dataSectionIndex,
      fields: section.fields.field.map(({ '@attributes': attributes }, index) => {
        const place = { index, dataSectionIndex, dataGroupIndex: tab.index, isAlone };
        return new FormField(fieldDescriptor(attributes), place, form);
      }),
    }));
    this.#fields = this.#sections.flatMap(({ fields }) => fields);
    this.#followers = this.#fields.filter(({ followsOthers }) => followsOthers);
    for (const field of this.#fields) {
      const column = convertIfColumnNameIsPrimaryKey(field.view.field.columnName);
      this.#byColumn.set(column, [...(this.#byColumn.get(column) ?? []), field]);
    }
  }

  /** The sections that no trigger hides. */
  get sections(): readonly ShownSection[] {
    const hidden = this.#form.map?.section.flatMap(({ id, visible }) => (visible ? [] : id)) ?? [];
    return this.#sections.filter(({ section }) => !hidden.includes(section['@attributes'].id.toUpperCase()));
  }

  /** Takes a state in which anything may be different. */
  update(form: FormState): void {
    this.#form = form;
    this.#triggered.clear();
    for (const field of this.#fields) field.update(form);
  }

  /**
   * Takes a state in which only pending changes, and what follows from them, are different. The control of the column
   * `takenBack` shows a value that the form has not kept.
   */
  updateChanges(form: FormState, takenBack?: string): void {
    const before = this.#form;
    if (form.isGroupEnabled !== before.isGroupEnabled) {
      this.update(form);
      return;
    }
    this.#form = form;
    const columns = [
      ...Object.keys({ ...before.changes, ...form.changes })
        .filter((key) => before.changes[key] !== form.changes[key] || before.typed[key] !== form.typed[key])
        .map(columnOf),
      ...this.#newlyTriggered(form),
      ...Object.keys(before.refusals),
      ...Object.keys(form.refusals),
    ];
    const named = columns.flatMap((name) => this.#byColumn.get(convertIfColumnNameIsPrimaryKey(name)) ?? []);
    const refused = takenBack ? (this.#byColumn.get(convertIfColumnNameIsPrimaryKey(takenBack)) ?? []) : [];
    for (const field of new Set([...named, ...refused, ...this.#followers]))
      field.update(form, refused.includes(field));
  }

  #newlyTriggered({ map }: FormState): string[] {
    return (map?.column ?? []).flatMap(({ name, visible, enable, mandatory, columnToSet }) => {
      const state = `${visible} ${enable} ${mandatory} ${columnToSet}`;
      if (this.#triggered.get(name) === state) return [];
      this.#triggered.set(name, state);
      return name;
    });
  }
}

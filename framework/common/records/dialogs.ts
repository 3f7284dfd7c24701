/** A parsed detail form. Whatever may repeat is a list, also with one element: readers never wrap. */
export interface DialogDefinition {
  maintables: { table: DialogTable };
  subtables: { table: readonly DialogTable[] };
  /**
   * The way down to a field is uneven: groups.group is a list, its section is a list without a
   * wrapper, and the fields lie in fields.field.
   */
  groups: { group: readonly DialogGroup[] };
  triggers: readonly DialogTrigger[];
}
export interface DialogMeta {
  PrimaryKey: string;
  MainTableID: string;
  Name: string;
  Version: number;
  FormFactor: string;
  DialogLayoutID: string;
  ChangeDATE: string;
  dialog: DialogDefinition;
}
/**
 * The named attributes are required and others may be absent. All are texts, so a number among
 * them must be parsed before it is reckoned with.
 */
type Attributes<K extends string> = { '@attributes': Record<K, string> & Partial<Record<string, string>> };
export interface DialogTable extends Attributes<'name' | 'tableid'> {
  primaryKey?: string;
}
export interface DialogGroup extends Attributes<'id' | 'translatedname'> {
  hidden?: boolean;
  section: readonly DialogSection[];
}
export interface DialogSection extends Attributes<'id' | 'translatedname'> {
  fields: { field: readonly DialogField[] };
}
export interface DialogField extends Attributes<'name' | 'type'> {} // and more, by type
export interface DialogTrigger {
  event: 'onload' | 'postcommit' | 'onchanged';
  operator: 'and' | 'or';
  conditions: readonly { column: string; operator: string; value?: string }[];
  /**
   * One shape for three targets: going by TriggerSetterMap, groups and sections are found by id,
   * columns by name.
   */
  setters: readonly {
    type: 'group' | 'section' | 'column';
    id?: string;
    name?: string;
    action: string;
    value?: string;
  }[];
}
/**
 * Setters sorted by target, still with the action to carry out.
 */
export interface TriggerSetterMap {
  group: { id: string; action: string }[];
  section: { id: string; action: string }[];
  column: { name: string; action: string; value?: string }[];
}
/**
 * The same three targets with resulting flags instead of actions. Mind the spelling: a group has
 * "enabled", a column "enable", and a section has neither.
 */
export interface DialogTriggeredMap {
  group: { id: string; visible: boolean; enabled: boolean }[];
  section: { id: string; visible: boolean }[];
  column: {
    name: string;
    visible: boolean;
    enable: boolean;
    mandatory: boolean;
    clearValue?: boolean;
    setValue?: boolean;
    value?: string;
    columnToSet?: string;
  }[];
}
export interface FieldError {
  label: string;
  errorMessage: string | null;
  columnName: string;
  /** The field's place in the form. */
  index?: number;
  /** The key of the record that the form shows. */
  primaryKey?: string;
}

import { vi } from 'vitest';
import { EntityAPI } from '../../../api/EntityAPI';
import { TableIDs } from '../../../common/constants';
import type {
  DialogDefinition,
  DialogField,
  DialogGroup,
  DialogTrigger,
} from '../../../common/records/dialogs';
import type { EntityRecord } from '../../../common/records/uploads';
import { DialogDefinitionLocalStorage } from '../../../common/storage/DialogDefinitionLocalStorage';
import { EntityService } from '../../../services/EntityService';

/** The forms of tests are those of a contact. */
export const mainTableId = TableIDs.Contact;

/** A text field that is labelled with its column, unless `more` says otherwise. */
export const field = (column: string, more: Record<string, string> = {}, rules?: object): DialogField => ({
  '@attributes': {
    name: `Contact.${column}`,
    type: 'SingleLineTextBox',
    dbtype: 'char',
    translatedname: column,
    userdefineddata: rules && `VOKL@Rules=${JSON.stringify(rules)}`,
    ...more,
  },
});

/** A tab with one section; the id of both is its name. */
export const group = (name: string, fields: readonly DialogField[] = [], more = {}): DialogGroup => ({
  '@attributes': { id: name, translatedname: name, ...more },
  section: [{ '@attributes': { id: name, translatedname: '' }, fields: { field: fields } }],
});

type Setter = DialogTrigger['setters'][number];
export const order = (action: string, column: string, value?: string): Setter => ({
  type: 'column',
  name: `Contact.${column}`,
  action,
  value,
});
/** A trigger for the moment at which the column is given that value. */
export const when = (column: string, value: string, ...setters: Setter[]): DialogTrigger => ({
  event: 'onchanged',
  operator: 'and',
  conditions: [{ column: `Contact.${column}`, operator: 'equal', value }],
  setters,
});

export const dialogOf = (
  groups: readonly DialogGroup[],
  triggers: DialogTrigger[] = [],
): DialogDefinition => ({
  maintables: { table: { '@attributes': { name: 'Contact', tableid: mainTableId } } },
  subtables: { table: [] },
  groups: { group: groups },
  triggers,
});

/** Puts a form on the device, and has `record` come as it is at the time of each read, also as the template. */
export function provide(dialog: DialogDefinition, record: EntityRecord) {
  const meta = { PrimaryKey: 'FORM', MainTableID: mainTableId, Name: '', Version: 1, FormFactor: '2' };
  DialogDefinitionLocalStorage.set({
    [mainTableId]: { ...meta, DialogLayoutID: '', ChangeDATE: '', dialog },
  });
  const read = async () => ({
    Entity: { Contact: { ...record } },
    CacheStatus: null,
    ChildFilterParams: null,
  });
  return {
    reads: vi.spyOn(EntityAPI, 'fetchAllEntityAsPromise').mockImplementation(read),
    creations: vi.spyOn(EntityService, 'create').mockImplementation(async () => ({ ...record })),
  };
}

import type { AutomationAttribute, AutomationAttributes } from '../../core/attributes';
import type { Given } from '../../core/settings';
import type { Modal, ModalButton, ModalContent, ModalSettings } from '../../overlays/modal/Modal';
import type { Datagrid, DatagridSettings, Row } from '../Datagrid';
import type { Lookup } from './Lookup';

type FieldAction = (event: JQuery.TriggeredEvent | undefined, lookup: Lookup, given: unknown) => unknown;
/** The field of a row that is its value, or a function that gives the value. */
export type LookupField = string | ((item: Row, input: JQuery, grid: Datagrid | undefined) => unknown);

export interface LookupSettings {
  /** Takes the place of the dialog. */
  click: FieldAction | null;
  clickArguments: unknown;
  field: LookupField;
  /** Tells whether a row stands for a value, in place of comparing its field. */
  match?: (value: string, item: Row, input: JQuery, grid: Datagrid | undefined) => boolean;
  /** The dialog's title where the input has no label. */
  title: string | null;
  icon: string;
  /** The dialog's buttons; none gives Cancel and Apply. */
  buttons: readonly ModalButton[];
  /** The settings of the dialog's grid. */
  options: (Given<DatagridSettings> & { activePage?: number }) | null;
  /** Prepares the dialog, and then responds: with a grid's element, with nothing, or with false to give up. */
  beforeShow: ((lookup: Lookup, respond: (grid?: JQuery | false) => boolean) => unknown) | null;
  modalContent: ModalContent | null;
  modalSettings?: Given<ModalSettings>;
  /** Whether a value may be typed as well as chosen. */
  editable: boolean;
  /** Choosing a single row closes the dialog and writes its value. */
  autoApply: boolean;
  dblClickApply: boolean;
  validator: ((input: JQuery, modal: Modal | undefined, grid: Datagrid | undefined) => unknown) | null;
  autoWidth: boolean;
  delimiter: string;
  allowDuplicates: boolean;
  /** The least width of the grid, in pixels. */
  minWidth: number | null;
  clearable: boolean;
  clear?: FieldAction;
  clearArguments?: unknown;
  attributes: AutomationAttributes;
  /** Whether the Tab key reaches the button. */
  tabbable: boolean;
}

export const LOOKUP_DEFAULTS: LookupSettings = {
  click: null,
  field: 'id',
  title: null,
  icon: 'icon-search-list',
  buttons: [],
  options: null,
  beforeShow: null,
  modalContent: null,
  editable: true,
  autoApply: true,
  validator: null,
  autoWidth: false,
  clickArguments: {},
  delimiter: ',',
  minWidth: null,
  clearable: false,
  attributes: null,
  tabbable: true,
  dblClickApply: false,
  allowDuplicates: false,
};

/** The attributes for a part that is a control of its own. An entry that the part has already wins. */
export function addSuffixToAttributes(
  attributes: AutomationAttributes | undefined,
  existing: readonly AutomationAttribute[] | null | undefined,
  suffix: string,
): readonly AutomationAttribute[] {
  const given: AutomationAttribute[] = [attributes ?? []].flat();
  if (!given.length) return existing ?? [];
  return given.map(
    ({ name, value }) =>
      existing?.find((each) => each.name === name) ?? {
        name,
        value:
          typeof value === 'function'
            ? (owner: unknown) => `${value(owner)}-${suffix}`
            : `${value}-${suffix}`,
      },
  );
}

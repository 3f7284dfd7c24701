import type { DocumentType, KabroItem } from './Documents';

/** The attributes in the order in which they are sent. Videos, files and the signatures of a batch take the second. */
const ORDERS = {
  single: [
    'VOKL_DocType',
    'Item_Number',
    'MCO_LineNum',
    'MCO_Num',
    'Serial_Num',
    'Service_Num',
    'VOKL_Status',
    'VOKL_Label',
    'VOKL_Text',
    'VOKL_Fieldtxt',
    'WO_Element',
    'WO_Number',
    'WO_OpNum',
  ],
  batch: [
    'VOKL_DocType',
    'Item_Number',
    'MCO_Num',
    'MCO_LineNum',
    'Serial_Num',
    'VOKL_Status',
    'Service_Num',
    'VOKL_Label',
    'VOKL_Text',
    'VOKL_Fieldtxt',
    'WO_OpNum',
    'WO_Element',
    'WO_Number',
  ],
} as const;

export type AttributeOrder = keyof typeof ORDERS;
type Attribute = (typeof ORDERS.single)[number];

/** The server refuses an item with a WRONG_ATTRIBUTE. */
export interface ItemValues extends Partial<Record<Attribute | 'WRONG_ATTRIBUTE', unknown>> {
  VOKL_DocType: DocumentType;
}

/** The status of every document that the app writes or looks for. */
export const DOCUMENT_STATUS = '20';

/** Makes the item of an upload. Without `base64` its content is read from a file when it is sent. */
export function kabroItem(
  given: ItemValues,
  { base64, mimetype, filename }: { base64?: string; mimetype: string; filename: string },
  order: AttributeOrder,
): KabroItem {
  const values: ItemValues = { VOKL_Status: DOCUMENT_STATUS, ...given };
  const extra = values.WRONG_ATTRIBUTE === undefined ? [] : (['WRONG_ATTRIBUTE'] as const);
  const attr = [...ORDERS[order], ...extra].map(
    (name) => ({ name, qual: name, type: '1', value: values[name] ?? null }) as const,
  );
  return {
    item: {
      attrs: { attr },
      entityName: 'VOKL_DOC',
      resrs: { res: [{ base64: base64 ?? null, mimetype, filename }] },
    },
  };
}

/** An item that was found, or one that is to be sent. */
export interface WithAttributes {
  readonly attrs?: { readonly attr: readonly { readonly name: string; readonly value: unknown }[] };
}

/** Reads an attribute as text; one that the item lacks is empty. */
export const attributeOf = (item: WithAttributes | undefined, name: Attribute): string =>
  String(item?.attrs?.attr.find((attribute) => attribute.name === name)?.value ?? '');

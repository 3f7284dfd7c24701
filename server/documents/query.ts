/*
 * Turns the text of a document search into conditions that must all hold. It reads from left to
 * right, with two patterns that match only at the current position and an ` AND ` between the
 * conditions. Text that fits neither pattern ends in a `Refusal` with status 400 and is not
 * skipped.
 */
import { Refusal } from '../http/Refusal';

/** The attributes that a document can have; searches know `ITEMID` besides. */
export const documentAttributes: ReadonlySet<string> = new Set([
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
]);

export interface Condition {
  readonly name: string;
  readonly value: string;
  /** A document without the attribute fits too. */
  readonly orMissing: boolean;
}

/**
 * A quote ends the value unless another follows it: `"5"" pipe"` is captured as `5"" pipe`, and
 * `parseQuery` turns the pair into one quote.
 */
const value = '"((?:[^"]|"")*)"';
const patterns = [
  { form: new RegExp(`@(\\w+) *= *${value}`, 'y'), orMissing: false },
  { form: new RegExp(`\\(@(\\w+) IS NULL OR @\\1 *= *${value}\\)`, 'y'), orMissing: true },
];

/**
 * Reads `/VOKL_DOC[@WO_Number = "4711" AND (@Serial_Num IS NULL OR @Serial_Num = "")]`.
 * A quote inside a value is written twice.
 */
export function parseQuery(text: string): readonly Condition[] {
  const start = '/VOKL_DOC[';
  const conditions: Condition[] = [];
  let position = start.length;
  if (!text.startsWith(start)) throw new Refusal(400, `A query begins with ${start}`);
  for (;;) {
    const before = position;
    for (const { form, orMissing } of patterns) {
      // The patterns outlive the call and remember `lastIndex`, so it is set before each `exec`.
      form.lastIndex = position;
      const [all = '', name = '', quoted = ''] = form.exec(text) ?? [];
      if (!all) continue;
      if (name !== 'ITEMID' && !documentAttributes.has(name))
        throw new Refusal(400, `Documents have no attribute ${name}`);
      conditions.push({ name, value: quoted.replaceAll('""', '"'), orMissing });
      position += all.length;
    }
    const rest = text.slice(position).trimEnd();
    // `/VOKL_DOC[]` is refused, since no condition has moved the position.
    if (position > before && rest === ']') return conditions;
    if (position === before || !rest.startsWith(' AND '))
      throw new Refusal(400, `The query cannot be read from here: ${text.slice(position)}`);
    position += ' AND '.length;
  }
}

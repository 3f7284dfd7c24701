import type { Attributes } from './formXml';

/** Extra rules of a field: a kind and JSON, whose quotes are escaped so that it can stand in an attribute. */
export const rules = (kind: string, data: unknown): Attributes => ({
  userdefineddata: `VOKL@${kind}=${JSON.stringify(data).replaceAll('%', '%25').replaceAll('"', '%22')}`,
});

/** The typed digits are set into the first pattern that they fill; "n" stands for a digit. */
export const formatted = (...Format: readonly string[]) => rules('FormatField', { Format });

/** The text has to match the expression. */
export const matching = ({ source }: RegExp, ErrorMessage: string, MaxLength: number) =>
  rules('ValidateFields', { RegEx: [source], ErrorMessage, MaxLength });

export const limited = (
  limits: Readonly<{ AllowZero?: boolean; AllowNegative?: boolean; MaxDec?: number; MaxWholeNum?: number }>,
) => rules('Numeric', limits);

/** The field takes the value that the signed-in user has in that column. */
export const fromUser = (column: string, more: object = {}) =>
  rules('UserValue', { ...more, ColumnValue: `CRMUser.${column}` });

/** When editing begins, an empty field takes the value of another column. */
export const whenEmpty = (own: string, EntitySource: string) =>
  rules('DefaultValue', {
    DefaultValue: {
      Condition: { Column: [own], Value: ['isnullorempty'], Operator: 'OR' },
      ValueSource: { EntitySource },
    },
  });

export const disabledBy = (FieldToCheck: string) => rules('Disable', { DisableOnFieldSet: { FieldToCheck } });

type Comparison = readonly [column: string, operator: '==' | '!=' | '>' | '<', value: number | string | null];

/** The field is enabled, mandatory or shown only while all of the comparisons hold. */
export const condition = (
  Action: 'Enable' | 'Mandatory' | 'Show',
  ...comparisons: readonly Comparison[]
): object => ({
  Col: [comparisons.map(([column]) => column)],
  Optr: [comparisons.map(([, operator]) => operator)],
  TriggerVal: [comparisons.map(([, , value]) => value)],
  EventOptr: '&&',
  Action,
});
export const onlyWhile = (...rule: Parameters<typeof condition>) => rules('Condition', condition(...rule));

/** The cell of a data grid whose value is checked. */
export interface CellContext {
  row?: unknown;
  cell?: unknown;
  item?: unknown;
  column?: {
    formatter?(row: unknown, cell: unknown, value: unknown, column: unknown, givesDate: true): unknown;
    sourceFormat?: unknown;
    dateFormat?: unknown;
    timeFormat?: unknown;
    editorOptions?: unknown;
  };
  grid?: unknown;
  /** The date or time that the value stands for, in whatever form its row holds it. */
  moment?: Date;
}

/** What an asynchronous rule calls with its result, its name in the registry and the deferred that it was given. */
export type RuleDone = (
  isValid: unknown,
  showsNow: boolean,
  name: string,
  deferred: JQuery.Deferred<void>,
) => void;

export interface ValidationRule {
  /**
   * Is truthy when the value passes; it may rewrite the rule's `message` first. A grid adds its `CellContext`, and an
   * asynchronous rule gets a `RuleDone` and a deferred.
   */
  check(this: ValidationRule, value: unknown, field: JQuery, ...further: unknown[]): unknown;
  /** The text of a failure. An empty one shows nothing. */
  message: string;
  /** A key of `ValidationTypes`. */
  type: string;
  /** The name of the rule's message on a field. */
  id?: string;
  async?: boolean;
  /** The check sets this: true shows a success icon when it passes, false removes it. */
  positive?: boolean;
}
export type Rules = Record<string, ValidationRule>;

/** A check of the library's own. It finds other rules in the registry, where a page may have replaced them. */
export type BuiltInCheck = (
  rule: ValidationRule,
  value: unknown,
  around: { field: JQuery; rules: Rules; context?: CellContext },
) => unknown;

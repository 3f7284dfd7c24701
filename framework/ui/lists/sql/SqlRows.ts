import { BaseDataActionCreator } from '../../../actions/BaseDataActionCreator';
import type { EntityRecord } from '../../../common/records/uploads';
import { BaseDataStore } from '../../../stores/BaseDataStore';
import { SigninStore } from '../../../stores/SigninStore';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listen, ScreenModel } from '../../kit/follow';
import { statementOf } from './statement';

export interface SqlListField {
  controlName: string;
  /** The key of the record that is open in the form. */
  parentPrimaryKey: string;
  /** The statement ("sql", "params") and its cards ("headerCol", "itemsCol", "dateOnly", "mainTableId"). */
  userDefinedData?: UserDefinedData | null;
}

/** The rows that a field's own statement reads from the base data. */
export class SqlRows extends ScreenModel {
  readonly #field: SqlListField;
  #rows: readonly EntityRecord[] | undefined;
  #hasError = false;

  constructor(field: SqlListField) {
    super();
    this.#field = field;
  }

  get rows(): readonly EntityRecord[] {
    return this.#rows ?? [];
  }
  get isLoading(): boolean {
    return this.#rows === undefined;
  }
  get hasError(): boolean {
    return this.#hasError;
  }

  override start(): () => void {
    void this.load();
    const load = () => void this.load();
    return listen(BaseDataStore, { RELOAD_BASEDATA_DONE: load, DEFERRED_BASEDATA_FETCHED: load });
  }

  /** Goes by its own outcome: the store's event of a failure does not say whose statement it was. */
  async load(): Promise<void> {
    const { controlName, parentPrimaryKey, userDefinedData } = this.#field;
    const query = statementOf(userDefinedData, parentPrimaryKey, SigninStore.getCurrentUser()?.user);
    const outcome =
      query && (await BaseDataActionCreator.fetchChildListBaseData(controlName, query.sql, query.values));
    this.#rows = outcome?.ok ? outcome.result : [];
    this.#hasError = outcome?.ok === false;
    this.changed();
  }
}

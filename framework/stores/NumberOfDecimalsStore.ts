import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** Empty when the number could not be read. */
    FETCH_NUMBER_OF_DECIMALS_DONE: { productNo?: string; result?: number | null };
  }
}

/** How many decimals a quantity of a product may have. */
class NumberOfDecimals extends Store {
  readonly #byProduct = new Map<string, number>();

  getNumberOfDecimals(productNo: string): number | undefined {
    return this.#byProduct.get(productNo);
  }
  clearNumberOfDecimalsList(): void {
    this.#byProduct.clear();
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_NUMBER_OF_DECIMALS_DONE: ({ productNo, result }) => {
      if (productNo && typeof result === 'number') this.#byProduct.set(productNo, result);
      this.emitChange({ event: 'FETCH_NUMBER_OF_DECIMALS_DONE' });
    },
  };
}
export const NumberOfDecimalsStore = new NumberOfDecimals();

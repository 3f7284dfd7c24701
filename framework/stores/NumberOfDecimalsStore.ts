import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** A product's number of decimals; empty when it could not be read. */
    FETCH_NUMBER_OF_DECIMALS_DONE: { productNo?: string; result?: number | null };
  }
}

interface Events {
  FETCH_NUMBER_OF_DECIMALS_DONE: undefined;
}

type Unheard = 'FETCH_NUMBER_OF_DECIMALS_DONE';

/** How many decimals a quantity of a product may have. */
class NumberOfDecimals extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({ byProduct: new Map<string, number>() }));

  getNumberOfDecimals(productNo: string): number | undefined {
    return this.#state.byProduct.get(productNo);
  }
  clearNumberOfDecimalsList(): void {
    this.#state.reset();
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_NUMBER_OF_DECIMALS_DONE: ({ productNo, result }) => {
      if (productNo && typeof result === 'number') this.#state.byProduct.set(productNo, result);
      this.emit('FETCH_NUMBER_OF_DECIMALS_DONE');
    },
  };
}
export const NumberOfDecimalsStore = new NumberOfDecimals();

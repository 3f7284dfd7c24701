import { type ActionHandlers, Store } from './Store';

/**
 * What decides all day what may be done, and what then happens to records. `documents`: where the document server is;
 * `reporting`: whether several jobs may run at once; `polling`: how often the outcome of a change is asked for.
 */
export const DAY_FACTS = [
  'features',
  'settings',
  'rights',
  'menu',
  'documents',
  'reporting',
  'asBuiltTypes',
  'opportunityNumbers',
  'applicationType',
  'polling',
] as const;
export type DayFact = (typeof DAY_FACTS)[number];

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** `isAnswered`: the server has given its word, be it that there is none. Otherwise a kept answer serves. */
    DAY_FACT_READ: { fact: DayFact; isAnswered: boolean };
    DAY_FACT_NOT_READ: { fact: DayFact };
  }
}

/** How the facts of the day stand since the last sign-in or start. */
class DayFacts extends Store {
  readonly #state = this.hold(() => ({
    standing: {} as Partial<Record<DayFact, 'ANSWERED' | 'KEPT' | 'MISSING'>>,
  }));

  /** Whether the server has given its word. Until then it is asked again. */
  isAnswered(fact: DayFact): boolean {
    return this.#state.standing[fact] === 'ANSWERED';
  }
  /** Whether one was asked for, and has not been answered yet. */
  hasUnanswered(): boolean {
    return Object.values(this.#state.standing).some((standing) => standing !== 'ANSWERED');
  }
  /** Whether nobody knows the fact: neither the server nor the device has told it. */
  isMissing(fact: DayFact): boolean {
    return this.#state.standing[fact] === 'MISSING';
  }
  /** Whether the office's settings or features are missing, so that nobody knows which checks there are. */
  lacksSettings(): boolean {
    return this.isMissing('settings') || this.isMissing('features');
  }

  protected override readonly handlers: ActionHandlers = {
    PREFETCH_STARTED: () => this.#state.set({ standing: {} }),
    DAY_FACT_READ: ({ fact, isAnswered }) => this.#note(fact, isAnswered ? 'ANSWERED' : 'KEPT'),
    DAY_FACT_NOT_READ: ({ fact }) =>
      this.#note(fact, [undefined, 'MISSING'].includes(this.#state.standing[fact]) ? 'MISSING' : 'KEPT'),
  };

  #note(fact: DayFact, standing: 'ANSWERED' | 'KEPT' | 'MISSING'): void {
    this.#state.set({ standing: { ...this.#state.standing, [fact]: standing } });
    this.emitChange();
  }
}
export const DayFactsStore = new DayFacts();

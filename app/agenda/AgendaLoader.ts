import { ListActionCreator } from './ListActionCreator';

/**
 * Keeps the agenda's rows up to date. What the device knows shows at once; the server is asked behind it, by one load
 * at a time, so that a queue which sends thirty changes does not start thirty.
 */
export class AgendaLoader {
  readonly #filterGroupId: string;
  #deviceLoad?: Promise<unknown>;
  #isAskingServer = false;
  #isOutdated = false;
  #isStopped = false;

  constructor(filterGroupId: string) {
    this.#filterGroupId = filterGroupId;
  }

  async load(): Promise<void> {
    this.#isStopped = false;
    this.#isOutdated = true;
    this.#deviceLoad = ListActionCreator.fetchCalendarFilterList(this.#filterGroupId, true);
    if (this.#isAskingServer) return;
    this.#isAskingServer = true;
    while (this.#isOutdated && !this.#isStopped) {
      this.#isOutdated = false;
      await this.#deviceLoad; // a newer load would replace it
      if (!this.#isOutdated && !this.#isStopped)
        await ListActionCreator.fetchCalendarFilterList(this.#filterGroupId);
    }
    this.#isAskingServer = false;
  }
  stop(): void {
    this.#isStopped = true;
  }
}

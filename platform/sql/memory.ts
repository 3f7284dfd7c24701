import { callEngine, type SqlCall, SqlEngine } from './engine';

/** The same engine in memory, for Node. */
export async function startSqlInMemory(): Promise<SqlCall> {
  return callEngine(await SqlEngine.create(false));
}

/** A device in memory. What it stored stays when the app on it is killed, at whatever step. */
export class MemoryDevice {
  readonly #engine: SqlEngine;
  readonly #databases = new Set<string>();
  #run = 0;
  private constructor(engine: SqlEngine) {
    this.#engine = engine;
  }

  static async create(): Promise<MemoryDevice> {
    return new MemoryDevice(await SqlEngine.create(false));
  }

  start(): SqlCall {
    const run = ++this.#run;
    const call = callEngine(this.#engine);
    const never = new Promise<never>(() => undefined); // a killed app hears nothing more
    return async (op, name, ...args) => {
      if (run !== this.#run) return never;
      this.#databases.add(name);
      const answer = await call(op, name, ...args);
      return run === this.#run ? answer : never;
    };
  }

  kill(): void {
    this.#run++;
    for (const name of this.#databases) {
      try {
        this.#engine.run(name, 'ROLLBACK');
      } catch {
        // no transaction was open
      }
    }
  }
}

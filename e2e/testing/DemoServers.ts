import { fileURLToPath } from 'node:url';
import type { FailureRule } from 'tavrin-server/failures/Failures';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { Switches } from 'tavrin-server/switches/Switchboard';
import { type PreviewServer, preview } from 'vite';
import { onTestFinished } from 'vitest';

const configFile = fileURLToPath(new URL('../../app/vite.config.ts', import.meta.url));

export interface ServerOptions extends Switches {
  /** The demo's operation that was taken away. Only stories about it want its notice over their first screen. */
  readonly hasDeallocation?: boolean;
  /** Where the built app lies. Absent: the build that all stories share. */
  readonly folder?: string;
}

/** The built app with demo servers that belong to one story, and what the story can make them do. */
export class DemoServers {
  /** The address of the app, ending in a slash. */
  readonly address: string;
  #server: PreviewServer | undefined;

  private constructor(server: PreviewServer) {
    this.#server = server;
    this.address = server.resolvedUrls?.local[0] ?? '';
  }

  /** The servers stop when the running test has ended. */
  static async start({
    hasDeallocation = false,
    folder,
    ...switches
  }: ServerOptions = {}): Promise<DemoServers> {
    const build = { outDir: folder };
    const servers = new DemoServers(
      await preview({ configFile, build, preview: { port: 0 }, logLevel: 'error' }),
    );
    onTestFinished(() => servers.stop());
    await servers.switchTo(switches);
    if (!hasDeallocation)
      for (const entry of await servers.records('DeallocatedWork'))
        await servers.save('DeallocatedWork', { ...entry, CRMUserID: null });
    return servers;
  }

  async stop(): Promise<void> {
    await this.#server?.close();
    this.#server = undefined;
  }

  /** Orders what the network or the back office does to the next requests. */
  fail = (rule: FailureRule) => this.#post('failures', rule);
  /** Ends all ordered failures. */
  recover = () => this.#post('recover');
  /** Lets pending transactions go on. */
  release = () => this.#post('release');
  /** Makes all tokens of the gateway invalid. */
  revoke = () => this.#post('revoke');
  switchTo = (switches: Switches) => this.#post('switches', switches);
  /** Changes or adds a record, as the back office would. */
  save = (table: string, record: StoredRecord) => this.#post('records', [{ TableID: table, Value: record }]);

  /** What has arrived: all records of a table. */
  records = async (table: string): Promise<readonly StoredRecord[]> =>
    (await fetch(`${this.address}_test/records?table=${table}`)).json();

  async #post(what: string, body: unknown = {}): Promise<void> {
    const answer = await fetch(`${this.address}_test/${what}`, {
      method: 'POST',
      body: JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`The demo servers refuse "${what}": ${await answer.text()}`);
  }
}

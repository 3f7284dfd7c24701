import { secrets } from './secrets';

export type ManagedConfig = Readonly<Record<string, string>>;

const FILE = 'managed-config.json';
const LAST_SEEN = 'managedConfig';
/** How long the first start waits for the file. */
const FIRST_START_WAIT_MS = 3000;
const TIMEOUT_MS = 30_000;
const READ_AGAIN_MS = 15 * 60_000;

const listeners = new Set<() => void>();
let current: ManagedConfig = {};

/** What the administrator sets for every device, in the order of the file; empty when there is none. */
export const managedConfig = (): ManagedConfig => current;

export function onManagedConfigChange(listener: () => void): void {
  listeners.add(listener);
}

/** Reads the file that lies beside the app, now and from time to time. */
export async function watchManagedConfig(): Promise<void> {
  const lastSeen = secrets.get(LAST_SEEN);
  if (lastSeen !== null) current = textsOf(lastSeen);
  const reading = readAgain();
  // Later on a slow network holds up nobody; what comes after its time is told as a change.
  if (lastSeen === null)
    await Promise.race([reading, new Promise((go) => setTimeout(go, FIRST_START_WAIT_MS))]);
  const readQuietly = () => void readAgain();
  setInterval(readQuietly, READ_AGAIN_MS);
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') readQuietly();
  });
}

async function readAgain(): Promise<void> {
  let next: ManagedConfig;
  try {
    next = textsOf(await fetchFile());
  } catch (error) {
    console.info('The managed configuration stays as it was:', error); // offline, mostly
    return;
  }
  const text = JSON.stringify(next);
  if (text === secrets.get(LAST_SEEN)) return;
  const hasChanged = text !== JSON.stringify(current);
  current = next;
  // The configuration may hold credentials, so it is kept where they are.
  await secrets.set(LAST_SEEN, text).catch((error: unknown) => console.warn(error));
  if (hasChanged) for (const listener of listeners) listener();
}

async function fetchFile(): Promise<string> {
  const answer = await fetch(import.meta.env.BASE_URL + FILE, {
    cache: 'no-store',
    credentials: 'omit',
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  const text = await answer.text();
  // No file. Many servers say so with the start page.
  if (answer.status === 404 || (answer.ok && text.trimStart().startsWith('<'))) return '{}';
  if (!answer.ok) throw new Error(`${FILE}: ${answer.status}`);
  return text;
}

/** Reads the file's settings. Numbers and switches become texts; any other value is no setting. */
function textsOf(json: string): ManagedConfig {
  let content: unknown;
  try {
    content = JSON.parse(json);
  } catch {
    // said below: the parser's own message quotes the text, which may hold credentials
  }
  if (typeof content !== 'object' || content === null) throw new Error(`${FILE} holds no record`);
  const isSetting = ([, value]: [string, unknown]) => ['string', 'number', 'boolean'].includes(typeof value);
  return Object.fromEntries(
    Object.entries(content)
      .filter(isSetting)
      .map(([key, value]) => [key, String(value)]),
  );
}

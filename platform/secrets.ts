import { inRecords } from './records';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  content: ArrayBuffer;
}

const bytesOf = (text: string) => new TextEncoder().encode(text);

/**
 * Reads the store's key, or makes one. Scripts cannot export it, but the browser keeps it in its profile beside the
 * entries: whoever can read that folder can decrypt them. The store keeps secrets out of the databases, the log and
 * exported files; against a stolen device it is no safer than the device's own encryption.
 */
async function openKey(): Promise<CryptoKey> {
  const known = await inRecords<CryptoKey | undefined>('keys', 'readonly', (keys) => keys.get('secrets'));
  if (known) return known;
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await inRecords('keys', 'readwrite', (keys) => keys.put(key, 'secrets'));
  return key;
}

/** Holds tokens and passwords. All of them are in memory once the platform has started, so reading needs no wait. */
class ProtectedStore {
  #key: CryptoKey | undefined;
  readonly #values = new Map<string, string>();
  #lastWrite: Promise<unknown> = Promise.resolve();

  async open(): Promise<void> {
    const [key, names] = await Promise.all([
      openKey(),
      inRecords('secrets', 'readonly', (secrets) => secrets.getAllKeys()),
    ]);
    const read = async (name: string): Promise<void> => {
      const sealed = await inRecords<Sealed>('secrets', 'readonly', (secrets) => secrets.get(name));
      // An entry that cannot be read is as good as none: the user signs in again.
      const value = await this.#unseal(key, name, sealed).catch(() => undefined);
      if (value !== undefined) this.#values.set(name, value);
    };
    await Promise.all(names.map(String).map(read));
    this.#key = key;
  }

  get(name: string): string | null {
    this.#openedKey();
    return this.#values.get(name) ?? null;
  }

  /** Sets the value, which `get` gives at once. The promise tells when it is stored. */
  set(name: string, value: string): Promise<void> {
    const key = this.#openedKey();
    this.#values.set(name, value);
    return this.#write(async () => {
      const sealed = await this.#seal(key, name, value);
      await inRecords('secrets', 'readwrite', (secrets) => secrets.put(sealed, name));
    });
  }

  remove(name: string): Promise<void> {
    this.#openedKey();
    this.#values.delete(name);
    return this.#write(async () => {
      await inRecords('secrets', 'readwrite', (secrets) => secrets.delete(name));
    });
  }

  /** Runs the writes one after another, so that the value set last is the one that stays. */
  #write(job: () => Promise<void>): Promise<void> {
    const written = this.#lastWrite.then(job);
    this.#lastWrite = written.catch(() => undefined);
    return written;
  }

  #openedKey(): CryptoKey {
    if (!this.#key) throw new Error('The protected store is not open yet: wait for startPlatform');
    return this.#key;
  }

  async #seal(key: CryptoKey, name: string, value: string): Promise<Sealed> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    // The name is part of the seal, so that no entry can be put in another's place.
    const how = { name: 'AES-GCM', iv, additionalData: bytesOf(name) };
    return { iv, content: await crypto.subtle.encrypt(how, key, bytesOf(value)) };
  }

  async #unseal(key: CryptoKey, name: string, { iv, content }: Sealed): Promise<string> {
    const how = { name: 'AES-GCM', iv, additionalData: bytesOf(name) };
    return new TextDecoder().decode(await crypto.subtle.decrypt(how, key, content));
  }
}

export const secrets = new ProtectedStore();

import { environment } from '../../core/environment';

/** One entry of the device's protected store. An absent value removes it. */
export interface StoredSecret {
  get(): string | null;
  set(value: string | null | undefined): Promise<void>;
}

export const storedSecret = (key: string): StoredSecret => ({
  get: () => environment.secrets.get(key),
  set: (value) => (value ? environment.secrets.set(key, value) : environment.secrets.remove(key)),
});

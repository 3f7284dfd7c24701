import type { DialogMeta } from '../records/dialogs';
import { storedJson } from './LocalStore';

/** Parsed detail forms by table id. A full load of the base data removes them. */
export const DialogDefinitionLocalStorage = storedJson<Readonly<Record<string, DialogMeta>>>('dialogs', {});

import { uniqueId } from '../core/uniqueId';

/** The id by which pages know a part; where the page has it already, one that begins with it. */
export const freeId = (id: string): string => (document.getElementById(id) ? uniqueId(undefined, id) : id);

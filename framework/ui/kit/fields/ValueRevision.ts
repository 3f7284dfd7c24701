import { createContext } from 'react';

/**
 * Counts the times that the owner of a field has kept another value than the field had reported. The value that it gives
 * back may then be the one that stood there before, which a field would take for no news.
 */
export const ValueRevision = createContext(0);

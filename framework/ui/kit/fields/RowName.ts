import { createContext } from 'react';

/** The name of the list row that a field stands in. Its neighbours have the same label, so it is read out with that. */
export const RowName = createContext('');

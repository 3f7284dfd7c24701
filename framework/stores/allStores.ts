/** Loads every store of the framework at the start: one that no screen has asked for yet would miss its actions. */
export const frameworkStores = import.meta.glob<object>('./*Store{,V2}.ts', { eager: true });

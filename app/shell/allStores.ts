/**
 * Loads every store of the application at the start: one that came with its screen would have missed its actions. A
 * store therefore imports no screen.
 */
export const appStores = import.meta.glob<object>('../**/*Store.ts', { eager: true });

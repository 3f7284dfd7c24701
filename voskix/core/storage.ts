/** Whether the page may use local storage. Where it may not, even asking for it throws. */
export function canUseLocalStorage(): boolean {
  try {
    return typeof localStorage.getItem === 'function';
  } catch {
    return false;
  }
}

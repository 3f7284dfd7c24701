import { useState } from 'react';

/** Where the header ends, for what hangs from it: it stands lower while the offline banner shows. */
export function useHeaderEnd(): number {
  const [end] = useState(() => document.querySelector('.header')?.getBoundingClientRect().bottom ?? 56);
  return end;
}

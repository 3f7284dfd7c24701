import type { ReactNode } from 'react';

/** An address that needs two lines is broken behind its "@", not within a word. */
export function breakable(text: string): ReactNode {
  const end = text.indexOf('@') + 1;
  if (!end) return text;
  return (
    <>
      {text.slice(0, end)}
      <wbr />
      {text.slice(end)}
    </>
  );
}

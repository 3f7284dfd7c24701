/*
 * Measures the header once, at the first render, and hangs the menu 4 pixels above that end; arrow
 * keys walk its entries.
 */
import type { ReactNode } from 'react';
import { moveFocus } from './arrowKeys';
import { useHeaderEnd } from './useHeaderEnd';

/** A menu that hangs from the header. */
export function HeaderMenu({ className = '', children }: { className?: string; children: ReactNode }) {
  const top = useHeaderEnd() - 4;
  return (
    <div className={`popupmenu ${className}`.trim()} role="menu" style={{ top }} onKeyDown={moveFocus}>
      {children}
    </div>
  );
}

import { type ReactNode, useState } from 'react';
import { moveFocus } from './arrowKeys';

/** A menu that hangs from the header, which stands lower while the offline banner shows. */
export function HeaderMenu({ className = '', children }: { className?: string; children: ReactNode }) {
  const [top] = useState(() => document.querySelector('.header')?.getBoundingClientRect().bottom ?? 56);
  return (
    <div
      className={`popupmenu ${className}`.trim()}
      role="menu"
      style={{ top: top - 4 }}
      onKeyDown={moveFocus}
    >
      {children}
    </div>
  );
}

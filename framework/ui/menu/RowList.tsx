/*
 * Wraps rows in a plain list that takes an optional class.
 */
import type { ReactNode } from 'react';

export const RowList = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <ul className={className}>{children}</ul>
);

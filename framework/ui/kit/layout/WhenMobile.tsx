/*
 * Unmounts its children, with their state, once the screen is wide.
 */
import type { ReactNode } from 'react';
import { useIsWide } from './useIsWide';

export const WhenMobile = ({ children }: { children?: ReactNode }): ReactNode =>
  useIsWide() ? null : children;

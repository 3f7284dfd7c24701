/*
 * Mounts its children only for as long as the screen is wide.
 */
import type { ReactNode } from 'react';
import { useIsWide } from './useIsWide';

export const WhenTablet = ({ children }: { children?: ReactNode }): ReactNode =>
  useIsWide() ? children : null;

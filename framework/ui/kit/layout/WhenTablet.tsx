import type { ReactNode } from 'react';
import { ScreenUtils } from '../../../common/device/ScreenUtils';

export const WhenTablet = ({ children }: { children?: ReactNode }): ReactNode =>
  ScreenUtils.isTablet() ? children : null;

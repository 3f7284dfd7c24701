import type { ReactNode } from 'react';
import { ScreenUtils } from '../../../common/device/ScreenUtils';

export const WhenMobile = ({ children }: { children?: ReactNode }): ReactNode =>
  ScreenUtils.isTablet() ? null : children;

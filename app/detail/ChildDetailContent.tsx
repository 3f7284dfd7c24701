import './ChildDetailContent.css';
import type { ReactNode } from 'react';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';

export interface ChildDetailContentProps {
  leftContent: ReactNode;
  detailContent: ReactNode;
  /** A save runs. The form stays under the ring, so that a failure finds the entries where they were. */
  isBusy: boolean;
}

/** The left panel and the record: side by side, or one of them over the whole width. */
export const ChildDetailContent = ({ leftContent, detailContent, isBusy }: ChildDetailContentProps) => (
  <main className={leftContent && detailContent ? 'detail is-split' : 'detail'}>
    {leftContent}
    {detailContent}
    <BusyIndicator overlay isActive={isBusy} />
  </main>
);

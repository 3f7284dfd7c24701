import type { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';

/** Says that a tab of earlier work has nothing to show; the modern look adds a picture. */
export function NoRecords({ icon }: { icon: EmptyStateIconTypes }) {
  const message = text('Label_NoRecordsFound', 'No records found.');
  return useLook() === 'modern' ? (
    <EmptyStateComponent messageType={icon} messageTitle={message} />
  ) : (
    <section className="empty-state">
      <h2>{message}</h2>
    </section>
  );
}

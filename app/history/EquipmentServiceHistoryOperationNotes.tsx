import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import type { HistoryNote } from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { Section } from 'tavrin-common/ui/kit/layout/Section';
import { text } from 'tavrin-common/ui/kit/text';
import { NoRecords } from './NoRecords';

/** The notes of the operation, the first one open. A note without a title gets the tab's, so that it can be opened. */
export function EquipmentServiceHistoryOperationNotes({ notes }: { notes: unknown }) {
  const all: readonly Partial<HistoryNote>[] = Array.isArray(notes) ? notes : [];
  if (!all.length) return <NoRecords icon={EmptyStateIconTypes.EmptyNoNotes} />;
  return [...all.entries()].map(([place, { TextBlock, TextLines }]) => (
    <Section
      key={place}
      title={TextBlock || text('Label_OperationNotes', 'Operation Notes')}
      isCollapsible
      isOpen={place === 0}
    >
      <p className="history-lines">{TextLines?.join('\n')}</p>
    </Section>
  ));
}

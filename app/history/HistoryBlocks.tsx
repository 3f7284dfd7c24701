import { LockedValue } from 'tavrin-common/ui/controls/ControlFrame';
import { Section } from 'tavrin-common/ui/kit/layout/Section';
import type { Block, Cell } from './historyFields';

/** One value, only to be read. A cell with nothing in it keeps its column. */
export function EquipmentServiceHistoryTextField({ label, value, isMultiline }: Cell) {
  if (!label && !value) return <div />;
  return (
    <LockedValue
      control={{ controlName: label, label }}
      text={value}
      valueClassName={isMultiline ? 'history-lines' : ''}
    />
  );
}

/** The sections of a tab. Their order and that of their cells never change, so places serve as keys. */
export const HistoryBlocks = ({ blocks }: { blocks: readonly Block[] }) =>
  [...blocks.entries()].map(([place, { heading, cells }]) => (
    <Section key={place} title={heading}>
      <div className="history-cells">
        {[...cells.entries()].map(([at, cell]) => (
          <EquipmentServiceHistoryTextField key={at} {...cell} />
        ))}
      </div>
    </Section>
  ));

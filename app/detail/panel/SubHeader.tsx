/*
 * Draws up to two lines from subHeaderLines, which depend on both the panel's list and the table
 * shown. An empty line is left out, and a second line without a first loses its note style.
 */
import './SubHeader.css';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import type { DetailModel } from '../DetailModel';
import { subHeaderLines } from './subHeaderLines';

/** The strip under a record's header, which says which record it is. */
export function SubHeader({ model }: { model: DetailModel }) {
  const { panel, shown } = useStore(model, ({ state }) => state);
  // Without a list both lines are undefined, and the strip is drawn empty.
  const [first, second] = panel.list ? subHeaderLines(panel.list, shown.mainTableId, panel.codes) : [];
  return (
    <section
      aria-label={text('Label_Summary', 'Summary')}
      className={`sub-header in-hand record-summary${second ? ' has-two-lines' : ''}`}
    >
      {first && <p>{first}</p>}
      {second && <p className={first ? 'note' : undefined}>{second}</p>}
    </section>
  );
}

/*
 * Chooses between two views of the panel's first list row: picture, status button and cards for an
 * assignment, or captions with values for another table. PanelButtons follows in both cases, and
 * also when there is no row. LeftPanel takes the panel's part of the state from the store and
 * hands on the model, from which the inner components read the rest when they are drawn.
 */
import './LeftPanel.css';
import { useRef } from 'react';
import { TableIDs } from 'tavrin-common/common/constants';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import { breakable } from 'tavrin-common/ui/kit/breakable';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { useSafeTaps } from 'tavrin-common/ui/kit/useSafeTaps';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import { EquipmentImageDisplay } from '../../documents/EquipmentImageDisplay';
import { StatusButton } from '../../status/StatusButton';
import { LeftPanelSelectMode } from '../assignment/LeftPanelStore';
import type { DetailModel } from '../DetailModel';
import { EntityCard } from './EntityCard';
import { PanelButtons } from './PanelButtons';
import { panelCards } from './panelCards';
import { type Codes, isOfTable, plainLines, rawText } from './panelFields';

/**
 * Needs only the list to draw its cards. While the assignment itself is not there, a placeholder
 * stands where the status button will be, and the cards carry no marks.
 */
function AssignmentPanel({ model, list }: { model: DetailModel; list: LayoutAndContent }) {
  const { panel, assignment, isLoading } = model.state;
  const countries = useCodes(AppCodeGroupIDs.kCountryCODE);
  // An empty product number leaves the picture out.
  const productNumber = rawText(list, 'Product.ProductNo');
  // The element that useSafeTaps watches over. The count of refused requests goes with it as a
  // string, and is '0' while there is no assignment.
  const cards = useRef<HTMLUListElement>(null);
  useSafeTaps(cards, String(assignment?.refused.length ?? 0)); // the job's card names them, and pushes the others
  return (
    <>
      <div className="in-hand">
        {productNumber && <EquipmentImageDisplay productNumber={productNumber} />}
        {assignment ? (
          <StatusButton model={model.statusButton} isLoading={isLoading} />
        ) : (
          <div className="status-to-come" />
        )}
      </div>
      <ul ref={cards}>
        {panelCards(list, panel.codes, countries).map((card) => {
          // Only the order's card speaks for the job. For the other cards this is undefined, so
          // they show neither the safety mark nor refused requests.
          const job = card.selectMode === LeftPanelSelectMode.serviceAssignment ? assignment : undefined;
          // Where the model does not let cards be chosen, onClick is undefined and the card is
          // only read; then none is marked as selected either, whatever panel.card says.
          return (
            <EntityCard
              key={card.selectMode}
              card={card}
              isSelected={model.selectsCards && card.selectMode === panel.card}
              hasSafetyMark={Boolean(job?.hasUnreportedSafetyCheck)}
              refused={job?.refused ?? []}
              onClick={model.selectsCards ? () => void model.selectCard(card.selectMode) : undefined}
              onShowRefused={() => model.showRefused()}
            />
          );
        })}
      </ul>
    </>
  );
}

/**
 * Each line is keyed by its order number and not by its caption, so two fields with the same
 * caption do not clash.
 */
const PlainPanel = ({ list, codes }: { list: LayoutAndContent; codes?: Codes }) => (
  <dl>
    {plainLines(list, codes).map(({ order, caption, text }) => (
      <div key={order}>
        <dt className="note">{caption}</dt>
        <dd>{breakable(text)}</dd>
      </div>
    ))}
  </dl>
);

/** The record's list row beside its form: status and cards for an assignment, a list of fields for any other record. */
export function LeftPanel({ model }: { model: DetailModel }) {
  // A missing list, missing content or an empty FilterRow leaves only the buttons in the section.
  const { list, codes } = useStore(model, ({ state }) => state.panel);
  return (
    <section className="left-panel">
      {list?.Content?.FilterRow[0] &&
        (isOfTable(list, TableIDs.ServiceAssignment) ? (
          <AssignmentPanel model={model} list={list} />
        ) : (
          <PlainPanel list={list} codes={codes} />
        ))}
      <PanelButtons model={model} />
    </section>
  );
}

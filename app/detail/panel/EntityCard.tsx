/*
 * Draws one card of the panel as a list item, from a PanelCard that is already complete; it keeps
 * no state, and clicks go back to the caller. The face with icon, title and lines is the same
 * whether the card can be chosen or only read. The button for refused requests and the phone or
 * map link stand beside the card's main button, since a button must not contain another one.
 */
import { requestWord } from 'tavrin-common/api/transactions/requestWord';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { openMap } from 'tavrin-common/ui/kit/device';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { CallNumberDialog } from '../../base/kit/CallNumberDialog';
import type { PanelCard } from './panelCards';

export interface EntityCardProps {
  card: PanelCard;
  isSelected: boolean;
  /** Marks the title: a safety check is still to be reported. */
  hasSafetyMark: boolean;
  /** The names of the requests that the office has refused. */
  refused: readonly string[];
  /** Without it the card is only read. */
  onClick: (() => void) | undefined;
  /**
   * Called by the error button, which is there only while refused is not empty.
   */
  onShowRefused: () => void;
}

/**
 * The phone number goes before the address: a customer's card that has both offers the call and
 * not the map. A card with neither gets no link.
 */
function CardLink({ contactNumber, mapAddress }: PanelCard) {
  if (contactNumber) return <CallNumberDialog value={contactNumber} />;
  if (!mapAddress || StringUtils.isNullOrEmptyOrNULLStringWithTrim(mapAddress)) return null;
  return (
    <IconButton
      className="details-icon-right"
      source="#icon-map-pin"
      label={text('Label_ShowOnMap', 'Show on map')}
      onClick={() => openMap(mapAddress)}
    />
  );
}

/** A card of the left panel, with its phone or map link. */
export function EntityCard(props: EntityCardProps) {
  const { card, isSelected, hasSafetyMark, refused, onClick, onShowRefused } = props;
  // A detail line carries nothing but its text, so the warranty line is recognised by being equal
  // to this translated text. Should the two wordings differ, the line falls back to the plain note
  // style.
  const warranty = text('Under_Warranty', 'Under warranty');
  // Serves as the lead of the line that names the requests and as label and tooltip of the error
  // button.
  const refusal = text('Label_FailedTransactions', 'Failed transactions');
  // Built once, because it goes either into a button or, without onClick, into a plain div.
  const face = (
    <>
      <Icon source={card.icon} />
      <span className="entity-lines">
        <b>
          {card.title}{' '}
          {hasSafetyMark && (
            <span
              className="bezel"
              role="img"
              aria-label={text('Label_UnreportedSafetyCheck', 'Safety check not reported')}
            >
              <Icon source="#icon-alert" className="icon-alert" />
            </span>
          )}
        </b>
        {card.subtitle && <span>{card.subtitle}</span>}
        {card.details.map((line) => (
          <span key={line.order} className={line.text === warranty ? 'note under-warranty' : 'note'}>
            {line.text}
          </span>
        ))}
        {refused.length > 0 && (
          <span className="note">{`${refusal}: ${refused.map((request) => `"${requestWord(request)}"`).join(', ')}`}</span>
        )}
      </span>
    </>
  );
  return (
    <li className={isSelected ? 'entity-card selected' : 'entity-card'}>
      {onClick ? (
        <button type="button" aria-current={isSelected || undefined} onClick={onClick}>
          {face}
          <Icon source="#icon-caret-right" className="way-in" />
        </button>
      ) : (
        <div>{face}</div>
      )}
      {refused.length > 0 && (
        <button type="button" className="bezel" aria-label={refusal} title={refusal} onClick={onShowRefused}>
          <Icon source="#icon-error" className="icon-error" />
        </button>
      )}
      <CardLink {...card} />
    </li>
  );
}

import './BrowseLayer.css';
import type { FlatRow } from '../../../common/cache/filterRows';
import type { FilterColumn } from '../../../common/records/lists';
import { isNumeric } from '../../../common/utils/ParseUtils';
import { writtenNumber } from '../../../common/utils/writtenNumber';
import { BackButton } from '../../kit/buttons/BackButton';
import { Section } from '../../kit/layout/Section';
import { OverlayLayer } from '../../kit/popups/BodyLayer';
import { cellText, lineOf } from '../cards/cardOf';
import { useItemPicture } from '../cards/KabroItemImage';
import type { CardTexts } from '../rowTypes';

export interface ItemImageDialogProps extends CardTexts {
  /** The item's number. Without one there is no picture. */
  itemNumber?: string;
  description: string;
  columnList: readonly FilterColumn[];
  filterRow: FlatRow;
  onSelect: () => void;
  onCloseFromDetail: () => void;
}

/** The columns that are not hidden and not the title: first those that the card leaves out, then its lines. */
const factsOf = (columns: readonly FilterColumn[]): FilterColumn[] =>
  columns
    .filter(
      (column) => isNumeric(column.CardViewIndex) && lineOf(column) !== 0 && Number(column.Hidden) === 0,
    )
    .sort((a, b) => lineOf(a) - lineOf(b));

/** The label names the value, so a quantity does not repeat it as it does on a card. */
function factText(column: FilterColumn, row: FlatRow, texts: CardTexts): string {
  const value = row[`ColumnOrder${column.ColumnOrder}`];
  return (column.ColumnName === 'Quantity' ? writtenNumber(value) : cellText(column, value, texts)) || ' ';
}

/** Shows one item of a list with its picture and its values, before it is chosen. */
export function ItemImageDialog(props: ItemImageDialogProps) {
  const { description, filterRow, onSelect, onCloseFromDetail } = props;
  const { url } = useItemPicture(props.itemNumber, 'documents');
  return (
    <OverlayLayer
      className="closing-layer item-detail-layer"
      label={description}
      onCloseOverlay={onCloseFromDetail}
    >
      <div className="browse-layer">
        <div className="header">
          <BackButton onBackButtonClick={onCloseFromDetail} />
          <h1 className="title">{description}</h1>
        </div>
        <div className="browse-layer-content item-detail">
          <h2>{description}</h2>
          <div className="item-picture">{url && <img src={url} alt={description} />}</div>
          <button type="button" className="btn-primary" onClick={() => onSelect()}>
            SELECT
          </button>
          <Section twoColumns>
            {factsOf(props.columnList).map((column) => (
              <div key={column.ColumnOrder} className="field">
                <span className="label">{column.Caption}</span>
                <output aria-label={column.Caption}>{factText(column, filterRow, props)}</output>
              </div>
            ))}
          </Section>
        </div>
      </div>
    </OverlayLayer>
  );
}

/*
 * Offers components to install as cards and hands the picked one to the form as column values. On
 * mounting it names the columns it will fill and starts one read, whose outcome is kept in state.
 * Each drawing then chooses between busy sign, message and cards, and narrows the kept result by
 * the search without asking the server again.
 */
import './AsBuiltInstallList.css';
import { useEffect, useEffectEvent, useState } from 'react';
import { AsBuiltRemoveInstallActionCreator } from '../../../actions/AsBuiltRemoveInstallActionCreator';
import type { Outcome } from '../../../actions/announce';
import { noConnectionText } from '../../../common/device/noConnectionText';
import type { EntityRecord } from '../../../common/records/uploads';
import { findItems } from '../../../common/utils/findItems';
import type { AsBuiltSelection } from '../../../stores/AsBuiltRemoveInstallStore';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { text } from '../../kit/text';
import { useIsOnline } from '../../kit/useIsOnline';
import { cardFrom } from '../cards/cardOf';
import { ListCard } from '../cards/ListCard';

export interface AsBuiltInstallListProps {
  /** The position for which a component is wanted. */
  selection: AsBuiltSelection;
  /** Narrows the list to the components that this search finds. */
  searchKey?: string | null;
  /** Is told at the start which columns a pick fills, so that the form can empty them. */
  setClearColumnList?: (columnNames: readonly string[]) => void;
  /**
   * Gets both columns in one call, with null where the component has no value.
   */
  onSetValueOfCustomizedComboBox: (updates: readonly ColumnUpdate[]) => void;
  onCloseAsBuiltItemsForInstallClicked: () => void;
}

/** The columns of the form, each with the field of a component that fills it. */
const FILLED = {
  'AsBuiltStructure.ComponentProductNo': 'ProductNo',
  'AsBuiltStructure.ComponentSerialNumber': 'SerialNumber',
} as const;

/**
 * Leaves out empty values together with their separator: 'A' and 'B' give 'A | B', 'A' and
 * undefined give 'A', and nothing at all gives ''.
 */
const joined = (...values: readonly unknown[]): string => values.filter(Boolean).join(' | ');
/**
 * These lines are both what a card shows and what the search looks through, so a change here
 * alters both.
 */
const textsOf = ({ ProductNo, SerialNumber, ProductName, WarehouseIdentifier }: EntityRecord): string[] => [
  joined(ProductNo, SerialNumber),
  joined(ProductName),
  joined(WarehouseIdentifier),
];

/** The components that the server offers for a position of a machine. It reads them once. */
export function AsBuiltInstallList(props: AsBuiltInstallListProps) {
  // Undefined until the read has ended, which is what shows the busy sign.
  const [outcome, setOutcome] = useState<Outcome<readonly EntityRecord[]>>();
  const isOnline = useIsOnline();
  const read = useEffectEvent(() => {
    props.setClearColumnList?.(Object.keys(FILLED));
    void AsBuiltRemoveInstallActionCreator.fetchAsBuiltListItemsForInstall(props.selection).then(setOutcome);
  });
  // The empty list of dependencies ties the read to mounting: another `selection` is read only
  // when the list is mounted anew.
  useEffect(() => read(), []);

  // The values go out before the list is closed, so the form has them by the time it takes the
  // list away.
  function pick(component: EntityRecord): void {
    props.onSetValueOfCustomizedComboBox(
      Object.entries(FILLED).map(([ColumnName, field]) => ({ ColumnName, Value: component[field] ?? null })),
    );
    props.onCloseAsBuiltItemsForInstallClicked();
  }
  function content() {
    const line = (said: string) => (
      <p className="note" role="status">
        {said}
      </p>
    );
    if (!outcome) return <BusyIndicator />;
    // Being offline hides even a result that has come. It stays in state, so the cards return with
    // the connection, without another read.
    if (!isOnline) return line(noConnectionText());
    if (!outcome.ok)
      return line(
        text('Label_ErrorRetrievingInformation', 'Error encountered upon retrieving items for installation.'),
      );
    const found = findItems(outcome.result, props.searchKey, textsOf);
    // An empty result of the read and a search that finds nothing in a filled one get different
    // messages.
    if (!found.length)
      return line(
        outcome.result.length
          ? text('Label_NoMatchesFoundEmptySearch', 'No Matches Found')
          : text('Label_NoRecordsFound', 'No records retrieved.'),
      );
    return (
      <ul className="filter-list">
        {found.map((component, index) => {
          // The number is the place among the cards found, so it can mean another component after
          // a new search; `pick` therefore gets the component itself.
          const card = cardFrom(String(index), textsOf(component));
          return <ListCard key={card.primaryKey} {...card} onClick={() => pick(component)} />;
        })}
      </ul>
    );
  }
  return <div className="filter-group-card as-built-install-list">{content()}</div>;
}

import { useState } from 'react';
import type { EntityRecord } from '../../../common/records/uploads';
import type { ColumnUpdate, UserDefinedData } from '../../kit/fields/fieldTypes';
import { ElasticSearchDialog } from './ElasticSearchDialog';
import { OnlineField } from './OnlineField';
import { resultUpdates } from './searchResult';

export interface ElasticSearchControlProps {
  label?: string;
  userDefinedData: UserDefinedData | null;
  isDisabled?: boolean;
  isESDisplayImage?: boolean;
  /** Gets the columns that the definition's "SetVal" fills from the chosen result. */
  onSetValueOfCustomizedComboBox: (updates: readonly ColumnUpdate[]) => void;
}

/** A field of a form that takes its values from a search index of the server. */
export function ElasticSearchControl(props: ElasticSearchControlProps) {
  const [isOpen, setIsOpen] = useState(false);
  const definition = props.userDefinedData ?? {};
  const fill = (result: EntityRecord): void =>
    props.onSetValueOfCustomizedComboBox(resultUpdates(result, definition));
  return (
    <OnlineField label={props.label} isDisabled={props.isDisabled} onOpen={() => setIsOpen(true)}>
      {isOpen && (
        <ElasticSearchDialog
          title={props.label}
          userDefinedData={definition}
          isESDisplayImage={props.isESDisplayImage}
          onItemSelected={fill}
          onClose={() => setIsOpen(false)}
        />
      )}
    </OnlineField>
  );
}

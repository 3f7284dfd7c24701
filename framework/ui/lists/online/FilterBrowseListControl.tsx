import { useState } from 'react';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { IconButton } from '../../kit/buttons/IconButton';
import { text } from '../../kit/text';
import { OnlineField } from './OnlineField';
import { OnlineFilterBrowseDialog, type OnlineFilterBrowseDisplayProps } from './OnlineFilterBrowseDialog';

export interface FilterBrowseListControlProps
  extends Pick<
    OnlineFilterBrowseDisplayProps,
    'filterGroupId' | 'userDefinedData' | 'wayWithoutList' | 'onFilterBrowseSelect'
  > {
  /** Stands where the definition has no "Lbl", the key of a text. */
  label?: string;
  isDisabled?: boolean;
}

/** A field of a form that takes its values from a row of a list of the server. */
export function FilterBrowseListControl({ label, isDisabled, ...browse }: FilterBrowseListControlProps) {
  const [displayList, setDisplayList] = useState(false);
  /** Its columns are those that a choice fills and the clear button empties. That button comes with the layout. */
  const [layout, setLayout] = useState<FilterLayoutResponse>();
  const labelKey = browse.userDefinedData?.Lbl;
  const title = labelKey ? text(String(labelKey)) : label;
  return (
    <OnlineField label={title} isDisabled={isDisabled} onOpen={() => setDisplayList(true)}>
      {layout && (
        <IconButton
          source="#icon-close"
          label={text('Button_Clear', 'Clear')}
          isDisabled={isDisabled}
          onClick={() => browse.onFilterBrowseSelect?.(layout.ColumnList, null, layout)}
        />
      )}
      {displayList && (
        <OnlineFilterBrowseDialog
          {...browse}
          title={title}
          onLayoutRetrieved={setLayout}
          onClose={() => setDisplayList(false)}
        />
      )}
    </OnlineField>
  );
}

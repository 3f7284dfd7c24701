import { text } from 'tavrin-common/ui/kit/text';
import { DataGrid, type DataGridProps } from 'tavrin-common/ui/lists/grid/DataGrid';

/** The table of the results and of the cart: both have the same columns. */
export const MaterialGrid = (props: DataGridProps) => (
  <DataGrid
    {...props}
    isOnline
    className="material-grid"
    headers={[
      text('Label_ItemID', 'Item ID / Item Name'),
      text('Label_Qty', 'Qty'),
      text('Label_Unit', 'Unit'),
      text('Label_Stock', 'Stock'),
      text('Label_LineType', 'Line Type'),
      '',
      '',
    ]}
    busyIndicatorText={text('Label_Loading', 'Loading')}
    headerStyleClassNames="data-grid-header-material"
    bottomStyleClassNames="data-grid-bottom-material"
  />
);

import './GenericBaseData.css';
import { type ComponentType, useEffect, useEffectEvent } from 'react';
import { BaseDataActionCreator } from '../../actions/BaseDataActionCreator';
import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { type GenericBaseDataType, TableIDs } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { ScreenUtils } from '../../common/device/ScreenUtils';
import type { EntityRecord, ParamMap } from '../../common/records/uploads';
import { DialogLocalStorage } from '../../common/storage/DialogLocalStorage';
import { ParamLocalStorage } from '../../common/storage/ParamLocalStorage';
import { BaseDataStore } from '../../stores/BaseDataStore';
import { DetailStore } from '../../stores/DetailStore';
import { listen, useModel, useStore } from '../kit/follow';
import { SplitPane } from '../kit/layout/SplitPane';
import { useIsWide } from '../kit/layout/useIsWide';
import { useIsServerUsable } from '../kit/useIsOnline';
import { BaseDataRows } from '../lists/basedata/BaseDataRows';
import { GenericBaseDataList } from '../lists/basedata/GenericBaseDataList';
import { rowOfType } from '../lists/basedata/rowOfType';
import { Detail } from './Detail';
import type { DetailProps } from './detailProps';

/** The table of each list's records, and the parameter by which the lists in their form find their rows. */
const KINDS: Readonly<Record<GenericBaseDataType, { mainTableId: string; parameter: keyof ParamMap }>> = {
  CUSTOMER: { mainTableId: TableIDs.Account, parameter: 'P1' },
  EQUIPMENT: { mainTableId: TableIDs.Equipment, parameter: 'P2' },
  VAN_INVENTORY: { mainTableId: TableIDs.Product, parameter: 'PA' },
};

type HandedOn = Pick<
  DetailProps,
  | 'statusList'
  | 'permissions'
  | 'onListItemClick'
  | 'onChildListItemClick'
  | 'onAddItemClick'
  | 'displayErrorMsg'
>;
export interface GenericBaseDataProps extends HandedOn {
  baseDataType: GenericBaseDataType;
  /** Shows the record's heading above its form on a phone. */
  Header: ComponentType<{ content: string }>;
  onScreenLoadingStatusUpdate?: (isLoading: boolean) => void;
}

function storeParameters(type: GenericBaseDataType, { PrimaryKey }: EntityRecord): void {
  const today = new Date(DateUtils.todayToEpochTime()).toISOString();
  ParamLocalStorage.clearStorage();
  ParamLocalStorage.addParams({ [KINDS[type].parameter]: PrimaryKey, P8: today });
}

/** A picked record starts without anything of the last one. */
function open(type: GenericBaseDataType, row: EntityRecord): void {
  DetailStore.clear();
  DialogLocalStorage.clearAllStorage();
  storeParameters(type, row);
  BaseDataActionCreator.selectItem(row);
}

function rowsOf(type: GenericBaseDataType, onScreenLoadingStatusUpdate: (isLoading: boolean) => void) {
  const rows: BaseDataRows = new BaseDataRows(type, {
    get isTabletView() {
      return ScreenUtils.isWide();
    },
    onScreenLoadingStatusUpdate,
    onSelectedItemChanged: (row) => open(rows.baseDataType, row),
    onResult: () => ScreenUtils.isWide() && rows.openSelected(),
  });
  return rows;
}

/**
 * Customers, equipment or the van's inventory with the form of the picked record: side by side on a tablet, one after
 * the other on a phone. It fills its parent, which needs a height.
 */
export function GenericBaseData(props: GenericBaseDataProps) {
  const { baseDataType, Header, onScreenLoadingStatusUpdate, ...handedOn } = props;
  const model = useModel(() => rowsOf(baseDataType, (isLoading) => onScreenLoadingStatusUpdate?.(isLoading)));
  useEffect(() => void model.showType(baseDataType), [model, baseDataType]);
  const type = model.baseDataType;
  const row = useStore(BaseDataStore, (store) => store.getSelectedData(type));
  const isWide = useIsWide();
  // A window that is widened gets a record beside its list.
  useEffect(() => void (isWide && model.openSelected()), [isWide, model]);
  // Only customers are read from the server: their records there hold more than the base data.
  const isFromServer = useIsServerUsable() && type === 'CUSTOMER';

  // The screen comes back from a record within this one, whose parameters are then the last that were stored.
  const restoreParameters = useEffectEvent(() => void (row && storeParameters(type, row)));
  useEffect(() => restoreParameters(), []);

  useEffect(() => listen(BaseDataStore, { RELOAD_BASEDATA_DONE: DetailActionCreator.onDetailRefresh }), []);

  const list = <GenericBaseDataList model={model} />;
  const detail = row && (
    <Detail
      {...handedOn}
      mainTableId={KINDS[type].mainTableId}
      primaryKey={String(row.PrimaryKey)}
      isFromGeneric={!isFromServer}
      showsBaseDataFirst
    />
  );
  if (isWide) {
    const isEmpty = !model.rows.length && !model.isLoading;
    return (
      <div className="main-content">
        <SplitPane
          left={list}
          right={!isEmpty && detail}
          leftClassName={isEmpty ? 'display-empty-message' : ''}
        />
      </div>
    );
  }
  return (
    <div className="main-content active-pane">
      {row && BaseDataStore.hasItemSelected() ? (
        <>
          <Header content={rowOfType(type, row).title} />
          {detail}
        </>
      ) : (
        list
      )}
    </div>
  );
}

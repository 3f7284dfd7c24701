/*
 * Puts a header over the content for the current base data type, and asks for fresh stock when
 * that type is the van's inventory.
 */
import { useEffect } from 'react';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { refreshStock } from '../../base/basedata/vanStock';
import type { ContainerProps } from '../containers';
import { BaseDataHeader } from './BaseDataHeader';
import { HomeContent } from './HomeContent';

/** Customers, equipment or the van's inventory, whichever the entry of the start menu names. */
export function BaseDataContainer(props: ContainerProps) {
  const baseDataType = BaseDataStore.getCurrentBaseDataType();
  useEffect(() => {
    // The refresh is not awaited, so header and content are drawn meanwhile. It runs on mounting
    // and when the type changes, not at each render.
    if (baseDataType === 'VAN_INVENTORY') void refreshStock();
  }, [baseDataType]);
  return (
    <>
      <BaseDataHeader {...props} baseDataType={baseDataType} />
      <HomeContent baseDataType={baseDataType} onScreenLoadingStatusUpdate={props.onLoadingChange} />
    </>
  );
}

import { useEffect, useEffectEvent } from 'react';
import { columnValue, convertIfColumnNameIsPrimaryKey } from '../../common/entities/entityMaps';
import { DetailStore } from '../../stores/DetailStore';
import { listen } from '../kit/follow';
import { isSameKey } from './recordValues';

/** Whether the column's value is a change made on this device, and not what the server has answered. */
export const isChangedHere = (columnName: string): boolean =>
  Object.hasOwn(DetailStore.getDeltaEntityData(), convertIfColumnNameIsPrimaryKey(columnName));

/** Whether a new record only proposes what the column holds, or that it is empty. What the technician has chosen is his. */
export const isProposed = (columnName: string, isNewEntity?: boolean): boolean =>
  Boolean(isNewEntity) &&
  !Object.hasOwn(DetailStore.getTypedValues(), convertIfColumnNameIsPrimaryKey(columnName));

/**
 * Calls `fill` when the open record has arrived anew with the same value in this column. What the column's row had given to
 * others went with the answer before.
 */
export function useArrival(columnName: string, value: unknown, fill: () => void): void {
  const onArrival = useEffectEvent(() => {
    if (isSameKey(columnValue(DetailStore.getCurrentEntities(true), columnName), value)) fill();
  });
  useEffect(() => listen(DetailStore, { ALL_ENTITIES_FETCHED: () => onArrival() }), []);
}

import { useEffect, useEffectEvent } from 'react';
import { columnValue, convertIfColumnNameIsPrimaryKey } from '../../common/entities/entityMaps';
import { DetailStore } from '../../stores/DetailStore';
import { listen } from '../kit/follow';
import type { ControlProps, LinkedProps } from './controlTypes';
import { isSameKey } from './recordValues';

/** Whether the column's value is a change made on this device, and not what the server has answered. */
export const isChangedHere = (columnName: string): boolean =>
  Object.hasOwn(DetailStore.getDeltaEntityData(), convertIfColumnNameIsPrimaryKey(columnName));

/** Whether a new record only proposes the column's value. Once the technician has picked it, it is his. */
export const isProposed = ({ controlName, isNewEntity }: ControlProps & LinkedProps): boolean =>
  Boolean(isNewEntity) &&
  !Object.hasOwn(DetailStore.getTypedValues(), convertIfColumnNameIsPrimaryKey(controlName));

/**
 * Whether the look-up of a value that stood there may fill an empty column: only in a new record, and only where nobody has
 * emptied it.
 */
export const mayBeFilled = (columnName: string, isNewEntity?: boolean): boolean =>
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

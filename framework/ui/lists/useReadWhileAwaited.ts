import { useEffect, useEffectEvent, useMemo } from 'react';
import { awaitsBackOffice } from '../../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import { awaitsBooking } from '../../common/validation/usedQuantity';
import { Pauses } from '../../core/queue/Pauses';
import { useIsServerUsable } from '../kit/useIsOnline';

/** Does the work again and again, after ever longer pauses. Gives the function that ends it. */
function keepDoing(work: () => Promise<unknown>): () => void {
  const pauses = new Pauses();
  let hasEnded = false;
  void (async () => {
    while (!hasEnded) {
      await pauses.wait(pauses.afterFailure());
      if (!hasEnded) await work();
    }
  })();
  return () => {
    hasEnded = true;
    pauses.end();
  };
}

const isAwaited = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  awaitsBackOffice(layout, row) || awaitsBooking(layout, row);

/**
 * Reads a list again while the back office is at work on one of its rows: only a new read shows that it is done. The
 * pauses begin anew with every such row.
 */
export function useReadWhileAwaited(
  layout: FilterLayoutResponse | undefined,
  rows: readonly FilterRow[],
  read: () => Promise<unknown>,
): void {
  const isServerUsable = useIsServerUsable();
  const awaitedKeys = useMemo(
    () => (layout ? rows.flatMap((row) => (isAwaited(layout, row) ? row.PrimaryKey : [])).join() : ''),
    [layout, rows],
  );
  const readNow = useEffectEvent(read);
  useEffect(
    () => (awaitedKeys && isServerUsable ? keepDoing(() => readNow()) : undefined),
    [awaitedKeys, isServerUsable],
  );
}

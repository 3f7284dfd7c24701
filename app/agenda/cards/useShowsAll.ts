import { useDeferredValue, useEffect, useRef } from 'react';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { statusWork } from '../../status/statusWork';

/** False while only the first cards stand. The others are drawn behind them, but not during a status change. */
export function useShowsAll(): boolean {
  const isChanging = useStore(statusWork, (work) => work.isUnderWay);
  const wereShown = useRef(false);
  const showsAll = useDeferredValue(wereShown.current || !isChanging, false);
  useEffect(() => {
    wereShown.current ||= showsAll;
  }, [showsAll]);
  return showsAll;
}

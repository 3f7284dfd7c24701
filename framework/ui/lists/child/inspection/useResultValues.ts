import { useEffect, useState } from 'react';
import { InspectionTaskActionCreator } from '../../../../actions/InspectionTaskActionCreator';
import type { EntityRecord } from '../../../../common/records/uploads';

/** Gives the text of a value in the list of choices, such as "1 - Yes". */
export const resultValueText = ({ ExpectedValue, Name }: EntityRecord): string =>
  `${ExpectedValue} - ${Name ?? ''}`;

/** Reads the values from which a task with that result is answered. Null until they have come. */
export function useResultValues(
  checkListResultId: string | null | undefined,
): readonly EntityRecord[] | null {
  const [read, setRead] = useState<{ id: string; values: readonly EntityRecord[] }>();
  useEffect(() => {
    if (!checkListResultId) return;
    let isWanted = true;
    // The outcome, not the store's event: each task of a list asks for values of its own.
    void InspectionTaskActionCreator.fetchCheckListResultValues(checkListResultId).then((outcome) => {
      if (isWanted) setRead({ id: checkListResultId, values: outcome.ok ? outcome.result : [] });
    });
    return () => {
      isWanted = false;
    };
  }, [checkListResultId]);
  if (!checkListResultId) return [];
  return read?.id === checkListResultId ? read.values : null;
}

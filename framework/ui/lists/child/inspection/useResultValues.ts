import { useEffect, useState } from 'react';
import { InspectionTaskActionCreator } from '../../../../actions/InspectionTaskActionCreator';
import type { EntityRecord } from '../../../../common/records/uploads';
import { codeWithName } from '../../../../common/utils/codeWithName';
import { BaseDataStore } from '../../../../stores/BaseDataStore';
import { useStore } from '../../../kit/follow';
import { text } from '../../../kit/text';

/** Gives the text of a value in the list of choices, such as "1 - Yes". */
export const resultValueText = ({ ExpectedValue, Name }: EntityRecord): string =>
  codeWithName(ExpectedValue, Name);

export interface ResultValues {
  /** Null until they have come. */
  readonly options: readonly EntityRecord[] | null;
  /** Why there are none, for the technician. */
  readonly notice?: string;
}

/** Reads the values from which a task with that result is answered, and again when the base data has arrived. */
export function useResultValues(checkListResultId: string | null | undefined): ResultValues {
  const isDownloading = useStore(BaseDataStore, (store) => store.isDownloadingTable());
  const reading = `${isDownloading} ${checkListResultId}`;
  const [read, setRead] = useState<{ reading: string; values: readonly EntityRecord[] | null }>();
  useEffect(() => {
    if (!checkListResultId) return;
    let isWanted = true;
    // The outcome, not the store's event: each task of a list asks for values of its own.
    void InspectionTaskActionCreator.fetchCheckListResultValues(checkListResultId).then((outcome) => {
      if (isWanted) setRead({ reading, values: outcome.ok ? outcome.result : null });
    });
    return () => {
      isWanted = false;
    };
  }, [checkListResultId, reading]);
  const values = !checkListResultId ? [] : read?.reading === reading ? read.values : undefined;
  if (isDownloading && !values?.length)
    return { options: null, notice: text('AppData_DownloadStarted', 'Downloading {0}', '...') };
  if (values === null) return { options: null, notice: text('Label_ErrorLoadingData', 'Error Loading Data') };
  if (values?.length === 0)
    return { options: values, notice: text('Label_NothingToChoose', 'There is nothing to choose here.') };
  return { options: values ?? null };
}

import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import type { FormView } from './OpenRecord';

/** The view of a form that has no record yet. */
export const BLANK_FORM: FormView = { areFieldsReadOnly: true, hasNotebookField: false, isLoaded: false };

/** Reports which lists the form shows. Gives the function that ends it. */
export function followLists(shown: () => FormView, report: (view: Partial<FormView>) => void): () => void {
  // One list's going must not undo the coming of the next.
  const follow = (list: FormView['list']) => (isDisplayed: boolean) => {
    if (isDisplayed) report({ list });
    else if (shown().list === list) report({ list: undefined });
  };
  return listen(DetailStore, {
    IS_INSPECTION_LIST_DISPLAYED: follow('inspection'),
    IS_MATERIAL_LIST_DISPLAYED: follow('material'),
    IS_EQUIPMENT_METER_LIST_DISPLAYED: follow('equipmentMeter'),
    EDITABLE_FILTER_CONTENT_LOADED: ({ isContentEmpty, editFilterRowLink }) =>
      report({ editableListRowLink: isContentEmpty ? undefined : (editFilterRowLink ?? '') }),
    IS_EDITABLE_FILTER_REMOVED: () => report({ editableListRowLink: undefined }),
  });
}

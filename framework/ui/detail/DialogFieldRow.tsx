import { memo } from 'react';
import { ValueRevision } from '../kit/fields/ValueRevision';
import { useStore } from '../kit/follow';
import { text } from '../kit/text';
import { ControlFactory } from './ControlFactory';
import { isListType } from './factory/renderers';
import type { FormField } from './form/FormField';

/** One field of a section, with the mark of an unsaved change. A hidden field draws nothing. */
export const DialogFieldRow = memo(function DialogFieldRow({ field }: { field: FormField }) {
  const view = useStore(field, (followed) => followed.view);
  if (!view.isVisible) return null;
  return (
    <div className={isListType(view.controlType) ? 'dialog-list' : 'dialog-field'}>
      <ValueRevision value={view.revision}>
        <ControlFactory view={view} />
      </ValueRevision>
      {view.isChanged && <span className="icon-dirty">{text('Label_Changed', 'Changed')}</span>}
    </div>
  );
});

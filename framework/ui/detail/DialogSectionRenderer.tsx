import { memo, useCallback, useSyncExternalStore } from 'react';
import { appDoes } from '../../common/facts/application';
import { Section } from '../kit/layout/Section';
import { DialogFieldRow } from './DialogFieldRow';
import { isListType } from './factory/renderers';
import type { ShownSection } from './form/ShownTab';
import type { ControlLocation } from './formTypes';

export interface DialogSectionRendererProps {
  shown: ShownSection;
  /** The index of the section's tab. */
  dataGroupIndex: number;
  controlLocation: ControlLocation | null;
}

/**
 * Whether a section starts open. Only the other application opens a collapsible section: the one that was asked for,
 * else the first.
 */
function startsOpen({ shown, dataGroupIndex, controlLocation: at }: DialogSectionRendererProps): boolean {
  if (!appDoes('opensFirstSection')) return false;
  return at ? at.groupIndex === dataGroupIndex && at.sectionIndex === shown.index : shown.index === 0;
}

/** Whether a Save was refused for one of the fields. */
function useHasRefusal(fields: ShownSection['fields']): boolean {
  const subscribe = useCallback(
    (listener: () => void) => {
      const ends = fields.map((field) => field.subscribe(listener));
      return () => {
        for (const end of ends) end();
      };
    },
    [fields],
  );
  return useSyncExternalStore(subscribe, () => fields.some(({ view }) => view.errorMessage));
}

/** A section of the selected tab with its fields. */
export const DialogSectionRenderer = memo(function DialogSectionRenderer(props: DialogSectionRendererProps) {
  const { section, fields } = props.shown;
  const { translatedname, columns, collapsible } = section['@attributes'];
  const hasList = fields.some(({ view }) => isListType(view.controlType));
  return (
    <Section
      title={translatedname}
      twoColumns={columns !== '1' && fields.length > 1 && !hasList}
      isCollapsible={collapsible === 'true'}
      isOpen={startsOpen(props)}
      isNeeded={useHasRefusal(fields)}
    >
      {fields.map((field) => (
        <DialogFieldRow key={field.view.place.index} field={field} />
      ))}
    </Section>
  );
});

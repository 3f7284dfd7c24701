import { splitColumnName } from '../../common/entities/entityMaps';
import type { ControlProps, MappedProps } from './controlTypes';
import { useChanged } from './useChanged';

/**
 * Hands a control its own one of the mapped values, whenever their content changes. Where a new record has none for
 * the control, it gets null: what followed from the earlier code must go.
 */
export function useMappedValue(props: ControlProps & MappedProps, take: (value: unknown) => void): void {
  const { setMappedValues: mapped, isNewEntity } = props;
  useChanged(JSON.stringify(mapped ?? null), () => {
    const [, column] = splitColumnName(props.controlName);
    if (mapped && Object.hasOwn(mapped, column)) take(mapped[column]);
    else if (isNewEntity && (props.value ?? '') !== '') take(null);
  });
}

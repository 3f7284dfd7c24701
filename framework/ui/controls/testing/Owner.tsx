import { type ComponentType, useState } from 'react';
import type { ChangeOrigin } from '../../kit/fields/fieldTypes';
import type { ControlProps } from '../controlTypes';

export type Report = [controlName: string, value: unknown, origin?: ChangeOrigin];

interface OwnerProps<P> {
  Control: ComponentType<P>;
  props: P;
  /** Collects what the control reports. */
  heard: Report[];
}

/** Hands a control back what it reports, as a form does. Another `props.value` is a change from outside. */
export function Owner<P extends ControlProps>({ Control, props, heard }: OwnerProps<P>) {
  const [own, setOwn] = useState({ given: props.value, value: props.value });
  if (!Object.is(own.given, props.value)) setOwn({ given: props.value, value: props.value });
  function onValueChange(name: string, value: unknown, origin?: ChangeOrigin): void {
    heard.push(origin ? [name, value, origin] : [name, value]);
    if (name === props.controlName) setOwn((now) => ({ ...now, value }));
  }
  return <Control label="Field" {...props} value={own.value} onValueChange={onValueChange} />;
}

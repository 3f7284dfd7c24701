import { Component, type ReactNode, useEffect } from 'react';
import { messageOf } from '../../core/messageOf';
import { LockedValue } from '../controls/ControlFrame';
import { renderers } from './factory/renderers';
import type { FieldView } from './form/FormField';
import { useForm } from './formTypes';

/** Shows label and value of a field that has no control, and tells the form why. */
function PlainField({ view: { field, value }, fault }: { view: FieldView; fault: string }) {
  const { reportFault } = useForm();
  useEffect(() => reportFault(`The field ${field.columnName} ${fault}`), [reportFault, field, fault]);
  const control = { controlName: field.columnName, label: field.label || field.columnName };
  return <LockedValue control={control} text={typeof value === 'object' ? '' : String(value ?? '')} />;
}

/** Draws a field with the control of its type. A control that fails on its definition takes no other field with it. */
export class ControlFactory extends Component<{ view: FieldView }, { failure?: string }> {
  override state: { failure?: string } = {};

  static getDerivedStateFromError(error: unknown) {
    return { failure: messageOf(error, 'Error') };
  }

  override render(): ReactNode {
    const { view } = this.props;
    const { failure } = this.state;
    const Control = renderers.get(view.controlType);
    if (!Control) return <PlainField view={view} fault={`has the unknown type "${view.controlType}".`} />;
    return failure ? <PlainField view={view} fault={`cannot be drawn: ${failure}`} /> : <Control {...view} />;
  }
}

import { useRef } from 'react';
import { useModel } from 'tavrin-common/ui/kit/follow';
import type { AssignmentForStatus } from './gates/StatusChoice';
import { StatusButton, type StatusButtonProps } from './StatusButton';
import { StatusChangeModel } from './StatusChangeModel';

export interface AssignmentButtonProps extends Omit<StatusButtonProps, 'model'> {
  assignment: AssignmentForStatus;
}

function ButtonOfOne({ assignment, ...button }: AssignmentButtonProps) {
  const latest = useRef(assignment);
  latest.current = assignment;
  const model = useModel(() => new StatusChangeModel(() => latest.current));
  return <StatusButton {...button} model={model} />;
}

/** The status button of a card, with a model of its own. A screen that shares the model draws `StatusButton`. */
export const AssignmentButton = (props: AssignmentButtonProps) => (
  <ButtonOfOne key={props.assignment.id} {...props} />
);

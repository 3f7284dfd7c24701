import '../../testing/jsdom';
import { fireEvent, render, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import type { ControlProps } from '../controlTypes';
import { Owner, type Report } from './Owner';

/** Draws a control, labelled "Field", under an owner. */
export function shown<P extends ControlProps>(Control: ComponentType<P>, props: NoInfer<P>) {
  const heard: Report[] = [];
  const { rerender, unmount } = render(<Owner Control={Control} props={props} heard={heard} />);
  return {
    heard,
    unmount,
    values: () => heard.map(([, value]) => value),
    /** Draws it again with these properties over the first ones. */
    give: (more: Partial<P>) =>
      rerender(<Owner Control={Control} props={{ ...props, ...more }} heard={heard} />),
  };
}

export const field = () => screen.getByLabelText<HTMLInputElement>('Field');
export const fieldText = () => field().textContent.trim();
export const message = () => document.querySelector('.error-message')?.textContent;
export const options = () => screen.queryAllByRole('option').map(({ textContent }) => textContent);

export const paste = (value: string) => fireEvent.input(field(), { target: { value } });
/** Types key by key at the end of the text. */
export function type(keys: string): void {
  for (const data of keys) fireEvent.input(field(), { data, target: { value: field().value + data } });
}
export const leave = () => fireEvent.blur(field());

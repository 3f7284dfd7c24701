import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AGENDA, onAgenda } from './testing/onAgenda';

test('the list goes to its day once all stands that pushes the cards down', async () => {
  const app = await onAgenda();
  const { AgendaContainer } = await import('./AgendaContainer');
  document.body.insertAdjacentHTML('afterbegin', '<div id="splash"></div>');
  const above = vi.fn();
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(() =>
    above(document.querySelectorAll('.header, .agenda-calendar').length),
  );
  const nothing = (): void => undefined;
  render(
    <AgendaContainer
      menu={{ name: 'My Agenda', filterGroupId: AGENDA }}
      isSelecting={false}
      onActionButtonClick={nothing}
      onSelectingChange={nothing}
      onLoadingChange={nothing}
    />,
  );
  await app.until(() => expect(above).toHaveBeenCalled());
  expect(above.mock.calls[0]).toEqual([2]);
});

test('nothing is downloaded for a range that ends before it starts', async () => {
  const app = await onAgenda();
  const { AssignmentSelection } = await import('./AssignmentSelection');
  await app.load();
  render(<AssignmentSelection assignmentFilterGroupId={AGENDA} isDownloading={false} />);
  const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });
  expect(button('Download').disabled).toBe(false);
  fireEvent.click(screen.getByRole('combobox', { name: 'End date' }));
  fireEvent.click(button(/December 28,/));
  fireEvent.click(button('OK'));
  screen.getByText('The end date is before the start date.');
  expect(button('Download').disabled).toBe(true);
});

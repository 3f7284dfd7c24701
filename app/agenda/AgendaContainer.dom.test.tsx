import { render } from '@testing-library/react';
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

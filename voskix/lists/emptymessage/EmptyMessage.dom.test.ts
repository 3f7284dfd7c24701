/*
 * Builds one message from full settings, then builds it again after its settings object was
 * replaced.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import '../../locale/english';
import { EmptyMessage } from './EmptyMessage';

test('is written anew from settings that were replaced, and when small shows its title only', () => {
  const click = vi.fn();
  const settings = {
    title: '[NoData]',
    icon: 'empty-no-data',
    info: 'Try again',
    button: { text: 'Add', isPrimary: true, click },
  };
  const message = new EmptyMessage($('<div>'), settings).updated();
  message.element.find('.btn-primary').trigger('click');
  expect(click).toHaveBeenCalledOnce();
  // The settings name no colour, so graphite would apply; the primary button turns it into azure.
  expect(message.element.find('svg').hasClass('is-azure')).toBe(true);

  message.settings = { ...message.settings, height: 'small' };
  // Comparing the whole markup also shows that the earlier parts are gone.
  expect(message.updated().element.html()).toBe('<div class="empty-title">No Data Available</div>');
});

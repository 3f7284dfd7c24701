/*
 * Keeps the notifications in one list, oldest first, so that they can be closed by id, from the
 * newest back, or all together. The ways of closing meet in `close`, which takes the entry off the
 * list and then calls the notification's own `close`. Both registering and unregistering throw on
 * an object without a jQuery element and a `destroy` function.
 */
import $ from 'jquery';

/** What the manager needs of a notification. */
export interface NotificationInterface {
  readonly element: JQuery;
  readonly settings: { readonly id?: string };
  close(): unknown;
  destroy(): unknown;
}

function check(value: unknown, purpose: string): asserts value is NotificationInterface {
  const { element, destroy } = (value ?? {}) as Partial<NotificationInterface>;
  if (!element?.jquery || typeof destroy !== 'function')
    throw new Error(`The provided object has no Notification API, and cannot be ${purpose}.`);
}

/** The notifications of the page, the newest last. */
class NotificationManager {
  notifications: NotificationInterface[] = [];

  register(notification: NotificationInterface): void {
    check(notification, 'registered');
    this.notifications.push(notification);
  }
  unregister(notification: NotificationInterface): void {
    check(notification, 'unregistered');
    this.notifications = this.notifications.filter((each) => each !== notification);
  }
  closeById(id: string): void {
    this.close(this.notifications.find((each) => each.settings.id === id));
  }
  closeLatest(): void {
    this.close(this.notifications.at(-1));
  }
  closeAll(): void {
    while (this.notifications.length) this.closeLatest();
  }
  close(notification: NotificationInterface | undefined): void {
    if (!notification) return;
    // Off the list first: `closeAll` loops until the list is empty, and would not end with a
    // notification that does not unregister itself.
    this.unregister(notification);
    notification.close();
    // Several can stand on one element, whose data has room for one.
    const [first] = this.notifications;
    if (first) $(notification.element).data('notification', first);
  }
}
export const notificationManager = new NotificationManager();

import $ from 'jquery';

const shared = new WeakSet<Element>();

/** The one element of the page with that id, which all who name it share; made from the markup at first need. */
export function pageElement(
  id: string,
  markup: string,
  parent: JQuery | HTMLElement = document.body,
): JQuery {
  const found = $(document.getElementById(id) ?? []);
  const element = found.length ? found.first() : $(markup).attr('id', id).appendTo($(parent));
  for (const each of element) shared.add(each);
  return element;
}

/** Whether `pageElement` gave this element out. It stays in the page when its users are destroyed. */
export const isPageElement = (element: Element): boolean => shared.has(element);

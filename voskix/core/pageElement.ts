import $ from 'jquery';

/** The one element of the page with that id, which all who name it share; made from the markup at first need. */
export function pageElement(
  id: string,
  markup: string,
  parent: JQuery | HTMLElement = document.body,
): JQuery {
  const found = $(`#${CSS.escape(id)}`);
  return found.length ? found.first() : $(markup).attr('id', id).appendTo($(parent));
}

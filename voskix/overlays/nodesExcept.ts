/** The child nodes of an element, texts included, without some of its elements. A selector alone would drop the texts. */
export const nodesExcept = (parent: JQuery, selector: string): JQuery =>
  parent.contents().not(parent.children(selector)) as JQuery;

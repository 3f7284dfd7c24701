interface Row {
  readonly markup: string;
  readonly nodes: readonly ChildNode[];
}
/** The rows that stand in a container, and the index of the first in the whole list. */
export interface DrawnRows {
  readonly start: number;
  readonly rows: readonly Row[];
}

/**
 * Makes a container hold these rows and nothing else. A row that is drawn already with the same markup is left
 * untouched, so the browser lays out only the new ones, and a focused row keeps its focus.
 */
export function drawRows(
  container: HTMLElement,
  start: number,
  markups: readonly string[],
  drawn?: DrawnRows,
): DrawnRows {
  // An element of the container's kind reads the markup, since a table row can only be read inside a table.
  const parser = document.createElement(container.localName);
  const rows = markups.map((markup, index): Row => {
    const old = drawn?.rows[start + index - drawn.start];
    if (old?.markup === markup) return old;
    parser.innerHTML = markup;
    return { markup, nodes: [...parser.childNodes] };
  });

  const wanted = new Set(rows.flatMap((row) => row.nodes));
  for (const node of [...container.childNodes]) if (!wanted.has(node)) node.remove();
  let next = container.firstChild;
  for (const node of wanted) {
    if (node === next) next = node.nextSibling;
    else container.insertBefore(node, next);
  }
  return { start, rows };
}

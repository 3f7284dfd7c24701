/*
 * Reads the accordion's markup into plain records without changing it. The walk starts at the
 * headers directly under the root, or at the sections if there are none, and calls itself for what
 * each node holds. The path so far is handed down as a prefix, so an index tells where a record
 * stood even in the flat form.
 */
import $ from 'jquery';
import type { Accordion } from './Accordion';
import { CONTENT, HEADER, PANE, SECTION } from './outline';

export interface AccordionRecord {
  /** The path of positions, such as "0.1". */
  index: string;
  type: 'header' | 'content' | 'section';
  element?: HTMLElement;
  id?: string;
  text?: string;
  content?: string;
  contentText?: string;
  icon?: string;
  disabled?: true;
  children?: AccordionRecord[];
}

function fieldsOf(node: JQuery): Omit<AccordionRecord, 'index'> {
  if (node.is(SECTION)) return { type: 'section' };
  const icon = node.children('.icon');
  const use = icon.find('use');
  return {
    ...(node.is(CONTENT)
      ? {
          type: 'content',
          content: node.html(),
          contentText: node
            .text()
            .trim()
            .replace(/\s{2,}|\n/g, ' '),
        }
      : { type: 'header', text: node.children('a, span').text().trim() }),
    ...(icon.length > 0 && { icon: use.attr('href') ?? use.attr('xlink:href') ?? '' }),
    ...(node.hasClass('is-disabled') && { disabled: true }),
  };
}

/** The accordion as records. In the flat form, descendants come before their header and sections are left out. */
export function toData(this: Accordion, isFlat = false, withElements = false): AccordionRecord[] {
  const read = (nodes: JQuery, prefix: string): AccordionRecord[] =>
    [...nodes].flatMap((element, position) => {
      const [node, index] = [$(element), `${prefix}${position}`];
      const record: AccordionRecord = {
        index,
        ...fieldsOf(node),
        ...(withElements && { element }),
        ...(element.id && { id: element.id }),
      };
      const isSection = record.type === 'section';
      // A section holds its headers directly, while a header's items lie in the pane that follows
      // it.
      const inner = isSection ? node.children(HEADER) : node.next(PANE).children(`${HEADER}, ${CONTENT}`);
      const children = read(inner, `${index}.`);
      // In the flat form the empty list only shows that the header has children. Header 0 with two
      // items gives the order 0.0, 0.1, 0.
      if (isSection || children.length) record.children = isFlat ? [] : children;
      if (!isFlat) return [record];
      return isSection ? children : [...children, record];
    });
  const headers = this.element.children(HEADER);
  return read(headers.length ? headers : this.element.find(SECTION), '');
}

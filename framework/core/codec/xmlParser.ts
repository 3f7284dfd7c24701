/*
 * Turns XML text into plain records in two steps: `textToXml` parses and refuses malformed input,
 * then `xmlToJson` walks the nodes and calls itself for each child element.
 */
import { ZelkError } from '../errors';

/** Node name → text, record, or the list of those that share the name. Attributes lie under "@attributes". */
export type XmlValue = string | XmlRecord | readonly XmlValue[];
export interface XmlRecord {
  [name: string]: XmlValue;
}

const TEXT_NODES: readonly number[] = [3, 4]; // text, CDATA

export const xmlParser = {
  textToXml(text: string): Document {
    if (typeof DOMParser === 'undefined') throw new ZelkError('XML Parser could not be instantiated');
    const xml = new DOMParser().parseFromString(text, 'application/xml');
    // `parseFromString` does not throw on malformed XML; it reports the error as an element in the
    // document it returns.
    if (xml.querySelector('parsererror')) throw new ZelkError('Error parsing XML string');
    return xml;
  },

  /** An element's text lies under "#text". */
  xmlToJson(node: Document | Element): XmlRecord {
    // Collects a list per name, in order of first appearance. Whitespace between elements counts
    // as text too.
    const members = new Map<string, XmlValue[]>();
    const add = (name: string, value: XmlValue): void => {
      members.set(name, [...(members.get(name) ?? []), value]);
    };
    if ('attributes' in node && node.attributes.length) {
      add('@attributes', Object.fromEntries(Array.from(node.attributes, ({ name, value }) => [name, value])));
    }
    for (const child of node.childNodes) {
      if (TEXT_NODES.includes(child.nodeType)) add('#text', child.nodeValue ?? '');
      else if (child.nodeType === 1) add(child.nodeName, xmlParser.xmlToJson(child as Element));
    }
    // A name met once gives its bare value, one met again a list: callers must expect both shapes.
    return Object.fromEntries(
      Array.from(members, ([name, [first = '', ...more]]) => [name, more.length ? [first, ...more] : first]),
    );
  },
};

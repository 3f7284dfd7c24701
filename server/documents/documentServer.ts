/*
 * Stores uploaded documents in the `Document` table, finds them by query, removes them and hands
 * out their contents. An upload is checked as a whole before anything is saved; a query is parsed
 * into conditions that `fits` tests against each document. Answers carry no content, only
 * addresses with tickets, which the content route turns back into a document and a position. That
 * route lies outside `/api/`, where `signedIn` guards the rest.
 */
import { signedIn } from '../access/signedIn';
import type { Call, Resources } from '../Demo';
import { bodyOf, isFields, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { Fields, StoredRecord } from '../store/Table';
import { type Condition, documentAttributes, parseQuery } from './query';
import { Tickets } from './Tickets';

interface Attribute {
  readonly name: string;
  readonly value: unknown;
}
interface Content {
  readonly base64: string;
  readonly mimetype: string;
  readonly filename: string;
}
interface Upload {
  readonly attributes: readonly Attribute[];
  readonly contents: readonly Content[];
}

/**
 * Anything that is not a list counts as an empty one, so a document may come without attributes or
 * without contents.
 */
const listOf = (parent: unknown, name: string): readonly unknown[] => {
  const list = isFields(parent) ? parent[name] : undefined;
  return Array.isArray(list) ? list : [];
};

async function uploadOf(c: Call): Promise<Upload> {
  const body = await bodyOf(c);
  const item = isFields(body) ? body.item : undefined;
  if (!isFields(item) || item.entityName !== 'VOKL_DOC')
    throw new Refusal(400, 'The body is no document of the kind VOKL_DOC');
  const attributes = listOf(item.attrs, 'attr').map((entry) => {
    // The default replaces only a missing value; both cases end as null, which `fits` treats as
    // missing.
    const { name, value = null } = isFields(entry) ? entry : {};
    if (typeof name !== 'string' || !documentAttributes.has(name))
      throw new Refusal(400, `Documents have no attribute ${String(name)}`);
    return { name, value };
  });
  const contents = listOf(item.resrs, 'res').map((entry) => {
    const { base64, mimetype, filename } = isFields(entry) ? entry : {};
    // Plain Base64 only: a `data:` prefix is refused, as the colon is not in the alphabet. An
    // empty text passes as an empty content.
    if (typeof base64 !== 'string' || !/^[A-Za-z\d+/]*=*$/.test(base64))
      throw new Refusal(400, 'A content of the document is no Base64');
    return { base64, mimetype: String(mimetype), filename: String(filename) };
  });
  return { attributes, contents };
}

/**
 * Takes the conditions first, so that a query is parsed once and the result serves as a filter for
 * all documents. All conditions must hold.
 */
const fits =
  (conditions: readonly Condition[]) =>
  (document: StoredRecord): boolean =>
    conditions.every(({ name, value, orMissing }) => {
      // `ITEMID` is no stored attribute but the key of the record. If a name occurs twice, the
      // first one counts.
      const own =
        name === 'ITEMID'
          ? document.PrimaryKey
          : (document.attributes as readonly Attribute[]).find((attribute) => attribute.name === name)?.value;
      // For a missing value the condition itself says whether that will do. Otherwise both sides
      // are compared as text, exactly: a stored number 5 equals "5".
      return own === null || own === undefined ? orMissing : String(own) === value;
    });

export const documentServer: Resources = (server, demo) => {
  const documents = () => demo.store.table('Document');
  const tickets = new Tickets(demo);

  // Makes a new ticket for each content at each call, so the addresses in an answer last ten
  // minutes from then. The path begins with `/kabro`, where these routes must be mounted for the
  // addresses to work.
  const answerOf = (c: Call, document: StoredRecord): Fields => ({
    id: document.PrimaryKey,
    pid: document.pid,
    createdTS: document.createdTS,
    lastChangedTS: document.createdTS,
    createdBy: document.createdBy,
    attrs: { attr: document.attributes },
    resrs: {
      res: (document.contents as readonly Content[]).map(({ filename, mimetype }, index) => ({
        url: new URL(`/kabro/content/${tickets.of(`${document.PrimaryKey}/${index}`)}`, c.req.url).href,
        filename,
        mimetype,
      })),
    },
  });
  const search = (c: Call, query: string): Response => {
    const found = documents()
      .all()
      .filter(fits(parseQuery(query)));
    const offset = Number(c.req.query('$offset') ?? 0);
    // Without a limit the page runs to the end. Of 5 found, offset 2 and limit 2 give the third
    // and fourth, while `searchCount` stays 5. Tickets are made for the page only.
    const page = found.slice(offset, offset + Number(c.req.query('$limit') ?? found.length));
    return c.json({
      items: { searchCount: found.length, item: page.map((document) => answerOf(c, document)) },
    });
  };

  /** Whoever was given the address may read: it is asked for without a sign-in. */
  server.get('/content/:ticket', (c) => {
    // The subject is "key/position", so a key must not contain a slash. An unknown or ended ticket
    // leaves both parts undefined, which leads to the 404 below.
    const [id, index] = tickets.read(c.req.param('ticket'))?.split('/') ?? [];
    const content = (documents().get(id)?.contents as readonly Content[] | undefined)?.[Number(index)];
    if (!content) throw new Refusal(404, 'There is no such content, or its address has expired');
    // `atob` gives one character per byte, and `charCodeAt` turns each back into that byte.
    // Encoding the text as UTF-8 would spoil bytes above 127.
    return c.body(
      Uint8Array.from(atob(content.base64), (byte) => byte.charCodeAt(0)),
      200,
      {
        'Content-Type': content.mimetype,
        // Uploaded markup must not run on the origin that serves the app.
        'Content-Security-Policy': 'sandbox',
        'X-Content-Type-Options': 'nosniff',
      },
    );
  });

  // Handlers run in the order in which they are registered, so the `/api/` routes must come after
  // this line.
  server.use('/api/*', signedIn(demo));
  server.get('/api/connection/login', (c) => c.json({}));
  server.get('/api/connection/logout', (c) => c.json({}));

  server.post('/api/items', async (c) => {
    const upload = await uploadOf(c);
    // Two separate ids: the key serves queries and tickets, `pid` serves deletion.
    documents().save({
      PrimaryKey: demo.newId(),
      pid: demo.newId(),
      createdTS: new Date(demo.clock.now()).toISOString(),
      createdBy: c.var.user.EMail,
      ...upload,
    });
    return c.json({});
  });
  server.post('/api/items/search/item', async (c) => {
    const found = documents()
      .all()
      .find(fits(parseQuery(await c.req.text())));
    // Finding nothing is no error here: the answer is an empty object.
    return c.json(found ? { item: answerOf(c, found) } : {});
  });
  server.get('/api/items/search', (c) => search(c, requiredParameter(c, '$query')));
  server.post('/api/items/search', async (c) => search(c, await c.req.text()));
  server.delete('/api/items/:pid', (c) => {
    // An unknown `pid` removes nothing and gets the same answer.
    for (const document of documents().where({ pid: c.req.param('pid') }))
      documents().remove(document.PrimaryKey);
    return c.json({});
  });
};

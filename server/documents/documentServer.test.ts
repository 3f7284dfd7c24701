/*
 * Exercises the document server through its HTTP routes: one document's whole life, then the
 * queries and uploads that it refuses. Each test creates a server of its own, so no documents
 * carry over.
 */
import { expect, it } from 'vitest';
import { createServer } from '../server';
import { ask } from '../testing/ask';

/**
 * The smallest body that the server accepts as a document: attributes as a list of name and value,
 * and one content in Base64.
 */
const upload = (attributes: Record<string, string | null>) => ({
  item: {
    attrs: {
      attr: Object.entries(attributes).map(([name, value]) => ({ name, qual: name, type: '1', value })),
    },
    entityName: 'VOKL_DOC',
    resrs: { res: [{ base64: btoa('picture'), mimetype: 'image/png', filename: 'photo.png' }] },
  },
});
interface Found {
  items: { searchCount: number; item: { id: string; pid: string; resrs: { res: { url: string }[] } }[] };
}

it('keeps, finds, hands out and removes documents', async () => {
  const server = createServer();
  const photo = upload({
    VOKL_DocType: 'Captured Images',
    WO_Number: '9000000001',
    VOKL_Text: 'a "b"',
    Serial_Num: null,
  });
  const find = async (query: string) =>
    (await ask(server, `GET /kabro/api/items/search?${new URLSearchParams({ $query: query })}`))
      .body as Found;
  // A doubled quote stands for one quote inside a value, so this finds the text `a "b"`. The last
  // condition also has to accept the null that was stored for `Serial_Num`.
  const query =
    '/VOKL_DOC[@WO_Number = "9000000001" AND @VOKL_Text = "a ""b""" AND (@Serial_Num IS NULL OR @Serial_Num = "")]';

  await ask(server, 'POST /kabro/api/items?%24checkout=false', {}, photo);
  const { searchCount, item } = (await find(query)).items;
  expect(searchCount).toBe(1);
  const [document] = item;
  // Without an address `new URL('')` throws, so a missing content fails the test here.
  const { pathname = '' } = new URL(document?.resrs.res[0]?.url ?? '');
  // The empty header shows that the ticket in the path is enough to read the content.
  expect(await ask(server, `GET ${pathname}`, { Authorization: '' })).toMatchObject({ text: 'picture' });

  const one = await ask(
    server,
    'POST /kabro/api/items/search/item',
    {},
    `/VOKL_DOC[@ITEMID ="${document?.id}"]`,
  );
  expect(one.body).toMatchObject({ item: { pid: document?.pid } });
  // Deletion goes by `pid`, whereas the query above goes by `id`.
  await ask(server, `DELETE /kabro/api/items/${document?.pid}`);
  expect((await find(query)).items.searchCount).toBe(0);
});

// An unknown attribute, a condition joined by OR outside brackets, and no condition at all. For
// the last two the message quotes the query from where reading stopped.
it.each([
  ['/VOKL_DOC[@WRONG = "1"]', 'Documents have no attribute WRONG'],
  ['/VOKL_DOC[@WO_Number = "1" OR "1" = "1"]', 'The query cannot be read from here:  OR "1" = "1"]'],
  ['/VOKL_DOC[]', 'The query cannot be read from here: ]'],
])('refuses the query %s', async (query, Title) => {
  const answer = await ask(createServer(), 'POST /kabro/api/items/search', {}, query);
  expect(answer).toMatchObject({ status: 400, body: { Title } });
});

it('refuses a document with an unknown attribute', async () => {
  const answer = await ask(createServer(), 'POST /kabro/api/items', {}, upload({ WRONG_ATTRIBUTE: '1' }));
  expect(answer.body).toEqual({ Title: 'Documents have no attribute WRONG_ATTRIBUTE' });
});

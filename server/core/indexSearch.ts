/*
 * Answers searches in the manner of a search index, straight from the tables that carry a baseData
 * mark. The query text is taken from the request, turned into a test on records by fits, and run
 * over the whole table before a page is cut, so total counts all hits.
 */
import type { Call, Resources } from '../Demo';
import { bodyOf, isFields, parameter, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { Fields } from '../store/Table';

async function queryOf(c: Call): Promise<string> {
  if (c.req.method === 'GET') return requiredParameter(c, 'q');
  const within = (value: unknown, name: string): unknown => (isFields(value) ? value[name] : undefined);
  // Steps down the body one level at a time to query.query_string.query. A level that is no object
  // gives undefined, which is refused below.
  const query = ['query', 'query_string', 'query'].reduce(within, await bodyOf(c));
  if (typeof query !== 'string') throw new Refusal(400, 'The body has no query');
  return query;
}

/** Reads `((Name:*pump* )  AND Status:20)`: a record must have one of the words, in any field, and fit every condition. */
function fits(query: string): (record: Fields) => boolean {
  const words = [...query.matchAll(/\*((?:\\.|[^*\s])+)\*/g)].map(([, word = '']) =>
    word.replace(/\\(.)/g, '$1'),
  );
  // A value ends at white space or a closing bracket: " AND Status:20)" asks for "20" in Status,
  // compared as text.
  const conditions = [...query.matchAll(/ AND (\w+):([^\s)]+)/g)];
  return (record) => {
    // The line breaks keep a word from matching across two fields, since no word can hold one.
    const text = Object.values(record).join('\n').toLowerCase();
    const hasWord = !words.length || words.some((word) => text.includes(word));
    return hasWord && conditions.every(([, name = '', value]) => String(record[name]) === value);
  };
}

/** A search index over the demo's tables: `/demo/product/_search`. Hits come in the order of the table. */
export const indexSearch: Resources = (server, { store }) => {
  server.on(['GET', 'POST'], '/:index/:type/_search', async (c) => {
    const type = c.req.param('type').toLowerCase();
    const table = store.tables().find(({ definition }) => definition.name.toLowerCase() === type);
    if (!table?.definition.baseData) throw new Refusal(404, `${type} cannot be searched`);
    const found = table.all().filter(fits(await queryOf(c)));
    const from = Number(parameter(c, 'from') ?? 0);
    const page = found.slice(from, from + Number(parameter(c, 'size') ?? 10));
    const hits = page.map((record) => ({ _id: record.PrimaryKey, _source: record }));
    return c.json({ hits: { total: found.length, hits } });
  });
};

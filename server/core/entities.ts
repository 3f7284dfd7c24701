/*
 * Gives the tables of the store a common set of routes, with the table named by the first part of
 * the path. Reading is answered here, while saving, updating and removing are handed to storing
 * and removing, whose response is passed on. Updates differ from saves in that they also pass the
 * table as changes.
 */
import type { Call, Demo, Resources } from '../Demo';
import { pictures } from '../data/pictures';
import { recordListOf, recordOf, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { Table } from '../store/Table';
import { removing, storing } from '../writes/storing';
import { withRights } from './rights';

function tableOf(c: Call, { store }: Demo): Table {
  const name = c.req.param('entity') ?? '';
  const table = store.find(name);
  if (!table) throw new Refusal(404, `There is no entity ${name}`);
  return table;
}

/**
 * The parameter is named after the table: ServiceOrderHead is asked for by ServiceOrderHeadID.
 */
const keyOf = (c: Call, table: Table): string => requiredParameter(c, `${table.definition.name}ID`);

/** The resources that all tables have. Resources with rules of their own are registered before. */
export const entities: Resources = (server, demo) => {
  const { store } = demo;

  server.get('/:entity/Create/:part?', (c) => c.json(tableOf(c, demo).blank(demo.newId())));

  server.get('/:entity/Get', (c) => {
    const table = tableOf(c, demo);
    return c.json(withRights(demo, table, table.get(keyOf(c, table))));
  });

  /** Answers with the picture of a record: `/CRMUserImage/GetCRMUserImage?CRMUserID=…`. Most records have none. */
  server.get('/:images{[A-Za-z]+Image}/:image{Get[A-Za-z]+Image}', (c) => {
    // The path names the parameter too: CRMUserImage asks for CRMUserID.
    const PrimaryKey = requiredParameter(c, c.req.param('images').replace(/Image$/, 'ID')).toUpperCase();
    const ImageData = pictures.get(PrimaryKey);
    return c.json(ImageData ? { PrimaryKey, ImageData } : {});
  });

  /** Records that belong to another: `/ServiceOrderHead/GetServiceOrderHeadAddressList?ServiceOrderHeadID=…`. */
  server.get('/:entity/:list{Get[A-Za-z]+List}', (c) => {
    const parent = tableOf(c, demo);
    // GetServiceOrderHeadAddressList leaves ServiceOrderHeadAddress.
    const name = c.req.param('list').slice('Get'.length, -'List'.length);
    // Lists whose name ends in Notebook are read from the one table Note, but a refusal names what
    // was asked for.
    const children = store.find(name.endsWith('Notebook') ? 'Note' : name);
    if (!children) throw new Refusal(404, `There is no entity ${name}`);
    return c.json(children.where({ [`${parent.definition.name}ID`]: keyOf(c, parent) }));
  });
  server.get('/:notebook{[A-Za-z]+Notebook}/DefaultNotebookDescription', (c) => c.json('Notes'));

  const remove = (c: Call): Response => {
    const table = tableOf(c, demo);
    return removing(c, demo, { table, key: keyOf(c, table) });
  };
  server.on('DELETE', ['/:entity/Remove', '/:entity/RemoveByID'], remove);
  // Must stay ahead of the Update route with a part below, which matches this path as well and
  // would store the body as a change instead of removing the record.
  server.post('/:entity/Update/Remove', remove);

  // The pattern .+ lets the part hold further slashes. On the short path the part is undefined.
  server.on('POST', ['/:entity/Save', '/:entity/Save/:part{.+}'], async (c) =>
    storing(c, demo, [{ table: tableOf(c, demo), record: await recordOf(c) }], { part: c.req.param('part') }),
  );
  server.on('POST', ['/:entity/Update', '/:entity/Update/:part{.+}'], async (c) => {
    const table = tableOf(c, demo);
    const records = [{ table, record: await recordOf(c) }];
    return storing(c, demo, records, { changes: table, part: c.req.param('part') });
  });
  server.on('POST', ['/:entity/SaveMultiple', '/:entity/SaveMultiple/:part'], async (c) => {
    // Called only to refuse an unknown entity; what is stored comes from the list in the body.
    tableOf(c, demo);
    return storing(c, demo, await recordListOf(c, store), { part: c.req.param('part') });
  });
  server.on('POST', ['/:entity/UpdateMultiple', '/:entity/UpdateMultiple/:part'], async (c) => {
    // Looked up before the body is read, so an unknown entity is refused first.
    const changes = tableOf(c, demo);
    return storing(c, demo, await recordListOf(c, store), { changes, part: c.req.param('part') });
  });
};

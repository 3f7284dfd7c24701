/*
 * Answers what the app asks while it sets itself up, from three sources: constants, tables of the
 * store and the switchboard. Handlers read the switchboard anew for each request, so a switched
 * feature or setting shows in the next answer. Several settings go out as XML documents in Base64,
 * built by one helper; others are plain JSON. Some answers depend on the signed-in user, so that
 * user has to be in the context before these routes run.
 */
import { FeatureConstants } from 'tavrin-common/common/constants/FeatureConstants';
import type { Feature } from 'tavrin-common/common/records/session';
import { base64 } from 'tavrin-common/core/codec/base64';
import { documentClientId } from '../access/gateway';
import { gatewayOf } from '../access/managedConfig';
import type { Call, Resources } from '../Demo';
import {
  baseDataSettings,
  documentSettings,
  fieldServiceSettings,
  gatewaySettings,
  offlineSettings,
  reportingSettings,
} from '../data/settings';
import { startMenu } from '../data/startMenu';
import { flowOfTimedWork, revertFlow, statusFlow, statusList } from '../data/statusFlow';

/** A settings document: XML with one element for each value. */
function document(root: string, values: Readonly<Record<string, string>>): { FileData: string } {
  // The ampersand has to be replaced first. The other way round, "a<b" would turn into "a&lt;b"
  // and then into "a&amp;lt;b". Names are not escaped, so the keys must be valid names of XML
  // elements.
  const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  const elements = Object.entries(values).map(([name, value]) => `<${name}>${escaped(value)}</${name}>`);
  return { FileData: base64.encode(`<${root}>${elements.join('')}</${root}>`) };
}

/** Whoever has come through the gateway reaches the documents there, too, unless their own server takes its tokens. */
function documentServerSettings(
  c: Call,
  {
    usekabroguv,
    useorrexapi,
    documentclient,
    documentsbeside,
  }: Record<keyof typeof documentSettings | keyof typeof gatewaySettings, string>,
): Record<string, string> {
  // The path of the request itself tells which way the app came in, so the same route can give two
  // users different document settings.
  const { origin, pathname } = new URL(c.req.url);
  const isByGateway = pathname.startsWith('/gateway/') && documentsbeside !== '1';
  // Reached directly and with useorrexapi not set to 1, the app is sent to the document server at
  // /kabro, and usekabroguv goes out unchanged.
  if (useorrexapi !== '1' && !isByGateway) return { usekabroguv, guvserverurl: `${origin}/kabro` };
  // Passing undefined lets gatewayOf fall back on its default client; null would be taken as the
  // client itself.
  const gateway = gatewayOf(origin, documentclient === '1' ? documentClientId : undefined);
  // The switch for documents moves to the other interface and keeps its value: usekabroguv 1 goes
  // out as usekabroguv 0 with useorrexapi 1. If documents are off, both go out as 0, so coming
  // through the gateway does not turn them on.
  return {
    usekabroguv: '0',
    useorrexapi: usekabroguv,
    kabroserverurlorrex: gateway.iu,
    voklclientid: gateway.ci,
    voklsecret: JSON.stringify(gateway),
  };
}

/** What the app has to know about itself before it can show anything: menu, features, settings, texts, statuses. */
export const application: Resources = (server, { store, switchboard }) => {
  /** These servers are the cloud edition, which the app is made for. */
  server.get('/Application/IsOnPrem', (c) => c.json(false));
  /** The application type 4 is field service. */
  server.get('/Application/GetApplicationType', (c) => c.json(4));
  // Features that are off are listed too, with Enabled false, instead of being left out.
  server.get('/Feature/GetFeatureList', (c) =>
    c.json(
      Object.values(FeatureConstants).map(
        (FeatureID): Feature => ({ FeatureID, Enabled: switchboard.isOn(FeatureID), ParentFeatureID: null }),
      ),
    ),
  );

  server.get('/Navigation/StartMenu', (c) => c.json(startMenu));
  server.get('/Navigation/GUVSettings', (c) =>
    c.json(
      document(
        'guvsettings',
        documentServerSettings(c, switchboard.settings({ ...documentSettings, ...gatewaySettings })),
      ),
    ),
  );
  server.get('/Navigation/GetFieldServiceSetting/General', (c) =>
    c.json(document('fieldservicesettings', switchboard.settings(fieldServiceSettings))),
  );
  server.get('/Navigation/BaseDataSettings', (c) =>
    c.json(document('offlinebasedatasettings', switchboard.settings(baseDataSettings))),
  );
  server.get('/StringTable/GetList', (c) =>
    c.json(
      store
        .table('StringTable')
        .all()
        .map(({ KeyValue, Description }) => ({ KeyValue, Description })),
    ),
  );

  server.get('/ServiceAssignment/GetStatusList', (c) => c.json(statusList));
  server.get('/ServiceAssignment/StatusFlow', (c) => {
    // Settings are texts, so this compares with the word: the text "false" would count as true in
    // a plain condition.
    const isTimed = switchboard.settings(fieldServiceSettings).autoreporttime === 'true';
    return c.json(isTimed ? flowOfTimedWork : statusFlow);
  });
  server.get('/ServiceAssignment/RevertStatusFlow', (c) => c.json(revertFlow));
  /** Devices number their own orders: each technician in a range of their own, from the last one that came here. */
  server.get('/ServiceAssignment/LatestOrderNumber', (c) => {
    // Employee 12 gets the range 10012. With the five digits that follow, numbers run from
    // 1001200000 to 1001299999. This needs employee numbers of at most four digits, as a longer
    // one would break the length of ten.
    const range = `1${String(c.var.user.EmployeeNumber).padStart(4, '0')}`;
    // The check of the length keeps out numbers that happen to begin like the range but were not
    // built this way.
    const used = store
      .table('ServiceOrderHead')
      .all()
      .map(({ InternalOrderNumber }) => String(InternalOrderNumber))
      .filter((number) => number.startsWith(range) && number.length === 10);
    // The start of the range is always in the list, so a technician without orders gets
    // 1001200000. Sorting as text finds the highest number because all of them have the same
    // length.
    return c.json({ LatestOrderNumber: [`${range}00000`, ...used].sort().at(-1) });
  });
  server.get('/OfflineRequest/Settings', (c) => c.json(switchboard.settings(offlineSettings)));
  server.get('/DBRegistry/GetAll', (c) => c.json([]));
  /** The demo has no mail system. */
  server.get('/DBRegistry/GetNotesOrOutlook', (c) => c.json('None'));
  // Without values the document is still a valid one, with an empty root element.
  server.get('/Navigation/OutlookSettings', (c) => c.json(document('outlooksettings', {})));

  server.get('/Opportunity/GetNumberSettings', (c) => c.json({ Enabled: false }));
  server.get('/Opportunity/GetNumberSeries', (c) => c.json([]));
  // The setting is kept as text, but this answer carries it as a number.
  server.get('/ReportingSettings/Get', (c) =>
    c.json({
      AllowParallelOperation: Number(switchboard.settings(reportingSettings).AllowParallelOperation),
    }),
  );

  server.get('/Code/GetLanguages', (c) =>
    c.json([{ LanguageID: c.var.user.LanguageID, FullName: 'English' }]),
  );
  server.get('/Code/GetDivisionList', (c) =>
    c.json(
      store
        .table('Division')
        .all()
        .map(({ PrimaryKey, Description }) => ({ PrimaryKey, Description })),
    ),
  );
  // Has to stay below the other routes under /Code: handlers are tried in the order in which they
  // were added, and this one would take GetLanguages for the name of a group. A group is found by
  // its id or its name in any case of letters, and an unknown one gives an empty list.
  server.get('/Code/:group', (c) => {
    const group = c.req.param('group').toLowerCase();
    return c.json(
      store
        .table('Code')
        .all()
        .filter((code) =>
          [code.Codegroupid, code.Codegroupname].some((name) => String(name).toLowerCase() === group),
        ),
    );
  });
};

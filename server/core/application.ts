import { base64 } from 'tavrin-common/core/codec/base64';
import type { Call, Resources } from '../Demo';
import { features } from '../data/features';
import { baseDataSettings, fieldServiceSettings } from '../data/settings';
import { startMenu } from '../data/startMenu';
import { revertFlow, statusFlow, statusList } from '../data/statusFlow';

/** A settings document: XML with one element for each value. */
function document(root: string, values: Readonly<Record<string, string>>): { FileData: string } {
  const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  const elements = Object.entries(values).map(([name, value]) => `<${name}>${escaped(value)}</${name}>`);
  return { FileData: base64.encode(`<${root}>${elements.join('')}</${root}>`) };
}

const documentServerSettings = (c: Call) => ({
  guvserverurl: new URL('/kabro', c.req.url).href,
  kabroserverurlorrex: '',
  usekabroguv: '1',
  useorrexapi: '0',
  voklclientid: '',
  voklsecret: '',
});

/** What the app has to know about itself before it can show anything: menu, features, settings, texts, statuses. */
export const application: Resources = (server, { store }) => {
  /** False: the app runs against this edition of the servers. */
  server.get('/Application/IsOnPrem', (c) => c.json(false));
  /** 4 is field service. */
  server.get('/Application/GetApplicationType', (c) => c.json(4));
  server.get('/Feature/GetFeatureList', (c) => c.json(features));

  server.get('/Navigation/StartMenu', (c) => c.json(startMenu));
  server.get('/Navigation/GUVSettings', (c) => c.json(document('guvsettings', documentServerSettings(c))));
  server.get('/Navigation/GetFieldServiceSetting/General', (c) =>
    c.json(document('fieldservicesettings', fieldServiceSettings)),
  );
  server.get('/Navigation/BaseDataSettings', (c) =>
    c.json(document('offlinebasedatasettings', baseDataSettings)),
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
  server.get('/ServiceAssignment/StatusFlow', (c) => c.json(statusFlow));
  server.get('/ServiceAssignment/RevertStatusFlow', (c) => c.json(revertFlow));
  /** Devices number their own orders: each technician in a range of their own, from the last one that came here. */
  server.get('/ServiceAssignment/LatestOrderNumber', (c) => {
    const range = `1${String(c.var.user.EmployeeNumber).padStart(4, '0')}`;
    const used = store
      .table('ServiceOrderHead')
      .all()
      .map(({ InternalOrderNumber }) => String(InternalOrderNumber))
      .filter((number) => number.startsWith(range) && number.length === 10);
    return c.json({ LatestOrderNumber: [`${range}00000`, ...used].sort().at(-1) });
  });
  server.get('/OfflineRequest/Settings', (c) => c.json({ deltaupdate: 'false' }));
  server.get('/DBRegistry/GetAll', (c) => c.json([]));

  server.get('/Opportunity/GetNumberSettings', (c) => c.json({ Enabled: false }));
  server.get('/Opportunity/GetNumberSeries', (c) => c.json([]));
  /** 0: whoever has started one operation cannot start another. */
  server.get('/ReportingSettings/Get', (c) => c.json({ AllowParallelOperation: 0 }));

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

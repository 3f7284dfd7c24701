import type { Resources } from '../Demo';
import { serviceHistory, serviceReports } from '../data/history';
import { countedFrom } from '../data/rows';
import { requiredParameter } from '../http/input';

export const history: Resources = (server, { clock }) => {
  const visits = serviceHistory(countedFrom(clock.now()));
  server.get('/EquipmentServiceHistory/GetEquipmentServiceHistoryListByEquipmentID', (c) => {
    const id = requiredParameter(c, 'EquipmentID').toUpperCase();
    return c.json(visits.filter(({ EquipmentID }) => EquipmentID === id));
  });
  server.get('/EquipmentServiceHistory/MainServiceErrorReport', (c) =>
    c.json(serviceReports.get(requiredParameter(c, 'ReferenceOrderNumber')) ?? {}),
  );
};

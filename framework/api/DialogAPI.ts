import { DialogService } from '../services/DialogService';

/** The detail forms that the server defines. */
export const DialogAPI = {
  getParsedDialogMeta: DialogService.getParsedDialogMeta,
  get: DialogService.get,
};

// What a save does with goods that were received on a line of an order or a package.
import { sentQuantity } from 'tavrin-common/api/receipts/lastReport';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { EntityUtils } from 'tavrin-common/common/entities/EntityUtils';
import { type Arrival, isReceivedInParts } from 'tavrin-common/common/entities/receipt';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import {
  checkForErrorBeforeSubmit,
  checkWarningBeforeSubmit,
  expectedQuantity,
} from 'tavrin-common/common/validation/submitRules';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import { lastReceiptText } from '../lastReceipt';
import type { OpenRecord } from '../OpenRecord';
import { changedColumns, refuse, type SaveStep, setColumns } from './Save';

const MINUTE_MS = 60_000;

/** A package has no quantity to enter, so that its save alone receives all that is still expected of it. */
function wholePackage(line: EntityRecord | undefined): string | null {
  const expected = expectedQuantity(line);
  return expected
    ? text('MessageBox_WholePackage', 'The whole package is received. Continue?', expected)
    : null;
}

/** Whoever saves a receipt as it stands may have received as much once more, and hears how that is entered. */
function hintOfRepeated(record: OpenRecord): string {
  const isHere = record.lastReceipt?.state === 'HERE';
  return isHere && !changedColumns(record).length ? lastReceiptText(record) : '';
}

/**
 * Refuses what cannot be a receipt, and asks about a whole package or more goods than were ordered. Other records have
 * neither.
 */
export const checkReceipt: SaveStep = async ({ record, entities }) => {
  const mainTableName = record.table;
  const dialog = DetailStore.getDialog();
  const error =
    hintOfRepeated(record) || (dialog && checkForErrorBeforeSubmit({ dialog, entities, mainTableName }));
  if (error) return refuse(error);
  const message =
    mainTableName === 'PackageLine'
      ? wholePackage(entities.PackageLine)
      : checkWarningBeforeSubmit({ entities, mainTableName });
  if (message && !(await ask({ title: text('Label_Warning'), message, ...yesOrNo() }))) return 'stopped';
  return undefined;
};

/**
 * The quantity with which the form began may have left during the edit. Then the office adds what follows, and gets the
 * difference alone.
 */
export const onlyNewQuantity: SaveStep = async (save) => {
  const { record, entities } = save;
  const table = record.table as Arrival;
  const { quantity, state } = record.lastReceipt ?? {};
  const column = `${table}.ReportQuantity`;
  if (!(column in record.changes)) return undefined;
  const ownTime = `${table}.TransactionDATE` in record.changes ? {} : { TransactionDATE: null };
  // It may have been typed before the line told of the refusal of the last one, whose time stands there now.
  if (state === 'LEFT') setColumns(save, table, ownTime);
  if (state !== 'HERE') return undefined;
  const sent = Number(await sentQuantity(table, record.loaded[table]?.PrimaryKey));
  if (sent !== quantity) return undefined;
  const more = Number(entities[table]?.ReportQuantity) - sent;
  if (more < 0)
    return refuse(text('MessageBox_ReceiptHasLeft', 'Already reported: {0}. Enter that many or more.', sent));
  const { [column]: _, ...others } = record.changes;
  // The difference is a receipt of its own, with its own time, and corrects none.
  const standing = { ...record.standing, refused: [] };
  save.record = { ...record, standing, changes: more ? record.changes : others };
  if (more) setColumns(save, table, { ReportQuantity: more, ...ownTime });
  return undefined;
};

/** Completes a receipt. It is known by its time: a picked one is a whole minute, which another receipt may have too. */
export const prepareReceipt: SaveStep = (save) => {
  const { table } = save.record;
  const entities = structuredClone(save.entities);
  EntityUtils.overrideEntitiesOnSubmit(entities, table);
  save.entities = entities;
  if (!isReceivedInParts(table)) return undefined;
  const time = Number(entities[table]?.TransactionDATE);
  if (time % MINUTE_MS === 0)
    setColumns(save, table, { TransactionDATE: time + (DateUtils.nowToEpochTime() % MINUTE_MS) });
  return undefined;
};

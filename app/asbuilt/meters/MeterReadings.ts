import { announce } from 'tavrin-common/actions/announce';
import type { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { doubtAboutReading } from 'tavrin-common/common/validation/meterReading';
import { text } from 'tavrin-common/ui/kit/text';
import { confirmDoubts } from '../../base/dialogs/confirmDoubts';
import { AsBuiltStructureMetersAPI } from './AsBuiltStructureMetersAPI';
import { areReadingsMandatory, meterIdOf, readingFault } from './meterReadingRules';

/** The readings that are entered before one removal or installation. They end with that step. */
export class MeterReadings {
  /** What was typed, by the meter's id. */
  readonly #typed = new Map<string, string>();
  /** What is queued already, so that a save that is repeated after a failure sends nothing twice. */
  readonly #saved = new Map<string, string>();
  #marksUnread = false;

  constructor(
    readonly meters: readonly EntityRecord[],
    readonly code: AsBuiltTransactionCodes,
  ) {}

  get hasEntries(): boolean {
    return this.#typed.size > 0;
  }
  readingOf(meter: EntityRecord): string {
    return this.#typed.get(meterIdOf(meter)) ?? String(meter.LastMeterReadingValue ?? '');
  }
  enter(meter: EntityRecord, reading: string): void {
    this.#typed.set(meterIdOf(meter), reading);
  }
  /** What the meter's row says is wrong. */
  messageOf(meter: EntityRecord): string | undefined {
    const typed = this.#typed.get(meterIdOf(meter));
    if (this.#marksUnread && typed === undefined) return text('Label_Mandatory', 'Mandatory');
    return readingFault(meter, typed);
  }

  /**
   * Queues the readings. Resolves with the reasons why not; with none, all of them are stored. Undefined: the technician goes
   * on typing.
   */
  async save(assignmentId: string): Promise<readonly string[] | undefined> {
    const refusals = this.#refusals();
    if (refusals.length) return refusals;
    if (!(await confirmDoubts(...this.meters.map((meter) => this.#doubtAbout(meter))))) return undefined;
    const outcome = await announce('MeterReadings - save', async () => {
      for (const [id, reading] of this.#typed) {
        if (this.#saved.get(id) !== reading)
          await AsBuiltStructureMetersAPI.saveReading(assignmentId, id, reading);
        this.#saved.set(id, reading);
      }
    });
    return outcome.ok
      ? []
      : [
          text('MessageBox_ReadingsNotSaved', 'The readings could not be saved. Try again.'),
          outcome.error.message,
        ];
  }

  #doubtAbout(meter: EntityRecord): string | undefined {
    const doubt = doubtAboutReading(this.#typed.get(meterIdOf(meter)), meter.LastMeterReadingValue);
    return doubt && `${meter.MeterIdentifier}: ${doubt}`;
  }
  #refusals(): string[] {
    const typed = (meter: EntityRecord) => this.#typed.get(meterIdOf(meter));
    this.#marksUnread =
      areReadingsMandatory(this.code) && this.meters.some((meter) => typed(meter) === undefined);
    return [
      this.#marksUnread &&
        text('MessageBox_MandatoryAsBuiltMeterReportFailed', 'Meter readings are not fully reported.'),
      this.meters.some((meter) => readingFault(meter, typed(meter))) &&
        text('MessageBox_InvalidAsBuiltMeter', 'One or more meter has an invalid input.'),
    ].filter((message) => message !== false);
  }
}

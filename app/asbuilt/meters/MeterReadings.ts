import { announce } from 'tavrin-common/actions/announce';
import { readingDate } from 'tavrin-common/common/entities/readingDate';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { doubtAboutReading } from 'tavrin-common/common/validation/meterReading';
import type { AsBuiltSelection } from 'tavrin-common/stores/AsBuiltRemoveInstallStore';
import { text } from 'tavrin-common/ui/kit/text';
import { confirmDoubts } from '../../base/dialogs/confirmDoubts';
import { AsBuiltStructureMetersAPI, type PartReading } from './AsBuiltStructureMetersAPI';
import { areReadingsMandatory, meterIdOf, readingFault } from './meterReadingRules';

/** The readings that are entered before one removal or installation. They end with that step. */
export class MeterReadings {
  /** What was typed last, by the meter's id. */
  readonly #typed = new Map<string, PartReading>();
  /** What is queued already, so that a save that is repeated after a failure sends nothing twice. */
  readonly #saved = new Set<PartReading>();
  #marksUnread = false;

  constructor(
    readonly meters: readonly EntityRecord[],
    /** The part that is removed or installed. */
    readonly picked: AsBuiltSelection,
  ) {}

  get hasEntries(): boolean {
    return this.#typed.size > 0;
  }
  readingOf(meter: EntityRecord): string {
    return this.#typedOf(meter) ?? String(meter.LastMeterReadingValue ?? '');
  }
  enter(meter: EntityRecord, value: string): void {
    const { date } = readingDate('AsBuiltStructureMeters.LastMeterReadingValue', value) ?? {};
    this.#typed.set(meterIdOf(meter), { value, date });
  }
  /** What the meter's row says is wrong. */
  messageOf(meter: EntityRecord): string | undefined {
    const typed = this.#typedOf(meter);
    if (this.#marksUnread && typed === undefined) return text('Label_Mandatory', 'Mandatory');
    return readingFault(meter, typed);
  }

  /**
   * Queues the readings. Resolves with the reasons why not; with none, all of them are stored. Undefined: the technician goes
   * on typing.
   */
  async save(): Promise<readonly string[] | undefined> {
    const refusals = this.#refusals();
    if (refusals.length) return refusals;
    if (!(await confirmDoubts(...this.meters.map((meter) => this.#doubtAbout(meter))))) return undefined;
    const assignmentId = String(this.picked.serviceAssignment.ServiceAssignmentID ?? '');
    const outcome = await announce('MeterReadings - save', async () => {
      for (const [id, reading] of this.#typed) {
        if (!this.#saved.has(reading)) await AsBuiltStructureMetersAPI.saveReading(assignmentId, id, reading);
        this.#saved.add(reading);
      }
    });
    return outcome.ok
      ? []
      : [
          text('MessageBox_ReadingsNotSaved', 'The readings could not be saved. Try again.'),
          outcome.error.message,
        ];
  }

  #typedOf(meter: EntityRecord): string | undefined {
    return this.#typed.get(meterIdOf(meter))?.value;
  }
  #doubtAbout(meter: EntityRecord): string | undefined {
    const doubt = doubtAboutReading(this.#typedOf(meter), meter.LastMeterReadingValue);
    return doubt && `${meter.MeterIdentifier}: ${doubt}`;
  }
  #refusals(): string[] {
    this.#marksUnread =
      areReadingsMandatory(this.picked.transactionCode) &&
      this.meters.some((meter) => this.#typedOf(meter) === undefined);
    return [
      this.#marksUnread &&
        text('MessageBox_MandatoryAsBuiltMeterReportFailed', 'Meter readings are not fully reported.'),
      this.meters.some((meter) => readingFault(meter, this.#typedOf(meter))) &&
        text('MessageBox_InvalidAsBuiltMeter', 'One or more meter has an invalid input.'),
    ].filter((message) => message !== false);
  }
}

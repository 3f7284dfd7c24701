/*
 * Loads one stored signature and keeps a state with either its image or the reason why there is
 * none. An attempt runs at the start, whenever the upload of this signature ends or stops, and
 * when the server is back while no image is there. Attempts can overlap, so a shared counter lets
 * only the latest one change the state.
 */
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isFailedStatus, isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';
import type { SignatureImage } from '../Documents';
import { KabroActionCreators } from '../KabroActionCreators';
import type { SignatureKind } from '../signatureRecords';

/** Why there is no picture to see. */
export type Absence = 'offline' | 'retrieving' | 'uploading' | 'upload failed' | 'download failed';

/** Fetches one signature. While its upload is under way it follows that, and fetches once it has arrived. */
export class SignatureViewModel extends ScreenModel {
  state: { image?: SignatureImage; absence?: Absence } = {};
  readonly #id: string;
  readonly #kind: SignatureKind;
  #lastRetrieval = 0;

  constructor(guvIdentifier: string, kind: SignatureKind) {
    super();
    this.#id = guvIdentifier;
    this.#kind = kind;
  }

  override start(): () => void {
    const onOutcome = ({ queueId }: QmSyncEventPayload): void => {
      // The events concern other queue entries too. The id is put in upper case to compare, so
      // "ab12" here matches "AB12" there.
      if (queueId === this.#id.toUpperCase()) void this.#retrieve();
    };
    const stop = listen(zelk.eventEmitter, {
      QM_SYNC_WITH_SUCCESS: onOutcome,
      QM_SYNC_STOPPED_SINCE_ERROR: onOutcome,
      QM_SYNC_STOPPED_SINCE_TIMEOUT: onOutcome,
    });
    const stopRetrying = whenServerIsBack(() => this.state.image || void this.#retrieve());
    void this.#retrieve();
    return () => {
      // Outdates an attempt still under way, so its late answer no longer changes the state.
      this.#lastRetrieval++;
      stop();
      stopRetrying();
    };
  }

  async #retrieve(): Promise<void> {
    const retrieval = ++this.#lastRetrieval;
    const show = (state: SignatureViewModel['state']): void => {
      // If attempt 1 still waits when an event starts attempt 2, the counter stands at 2 and the
      // answer to 1 is dropped.
      if (retrieval !== this.#lastRetrieval) return;
      this.state = state;
      this.changed();
    };
    if (!ZelkUtils.isOnline()) return show({ absence: 'offline' });
    if (!this.#id) return;
    // A failed lookup leaves the status undefined instead of ending the attempt.
    const status = (await LocalCache.getEntityUpload(this.#id).catch(() => null))?.status;
    // An unsent picture is not asked for. The queue event that ends its upload starts the next
    // attempt.
    if (isUnsentStatus(status))
      return show({ absence: isFailedStatus(status) ? 'upload failed' : 'uploading' });
    show({ absence: 'retrieving' });
    const outcome = await KabroActionCreators.getTechSignatureInKabro(this.#id, this.#kind);
    show(outcome.ok && outcome.result.url ? { image: outcome.result } : { absence: 'download failed' });
  }
}

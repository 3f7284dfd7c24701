import { EmptyStateIconTypes } from '../../../common/constants';
import type { EmptyStateProps } from '../../kit/notices/EmptyStateComponent';
import { text } from '../../kit/text';

export interface EmptyList {
  /** What the list would hold: the name of its tab or of its entry in the menu. */
  readonly name?: string | null;
  readonly hasError?: boolean;
  /** The rows could not be read because the server is out of reach: no administrator can help. */
  readonly isNotDownloaded?: boolean;
  readonly isSearching?: boolean;
  readonly onReload?: () => void;
  readonly onResetSearch?: () => void;
}

export const errorLoadingText = (): string => text('Label_ErrorLoadingData', 'Error Loading Data');
export const notDownloadedText = (): string =>
  text('MessageBox_NoRecordsAvailableOffline', 'No records are downloaded for offline use.');

/** Says why a list has no rows: it could not be read, the search found nothing, or there are none. */
export function listEmptyState({
  name,
  hasError,
  isNotDownloaded,
  isSearching,
  onReload,
  onResetSearch,
}: EmptyList): EmptyStateProps {
  if (hasError)
    return {
      messageType: EmptyStateIconTypes.EmptyErrorLoading,
      messageTitle: isNotDownloaded ? notDownloadedText() : errorLoadingText(),
      messageInfo: isNotDownloaded
        ? undefined
        : text(
            'MessageBox_ListUnavailableContactAdministrator',
            'The list is unavailable. Please contact the administrator if reloading does not resolve this issue.',
          ),
      messageAction: onReload && { type: 'reload', action: () => onReload() },
    };
  if (isSearching)
    return {
      messageType: EmptyStateIconTypes.EmptyGeneric,
      messageTitle: text('Label_NoMatchesFoundEmptySearch', 'No Matches Found'),
      messageInfo: text(
        'MessageBox_TrySearchAgainMoreSpecific',
        'Try your search again with more specific keywords',
      ),
      messageAction: onResetSearch && { type: 'search', action: () => onResetSearch() },
    };
  return {
    messageType: EmptyStateIconTypes.EmptyNoData,
    messageTitle: text('Label_NoEntityFound', 'No {0} found', name ?? ''),
    messageInfo: text('MessageBox_NoRecordsAvailable', 'No records are available.'),
  };
}

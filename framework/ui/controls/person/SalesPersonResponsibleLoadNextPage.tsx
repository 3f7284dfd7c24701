import { useVisible } from '../../kit/paging/useVisible';
import { text } from '../../kit/text';

export interface SalesPersonResponsibleLoadNextPageProps {
  isLoading?: boolean;
  endOfResult?: boolean;
  /** Is called when the end of the list comes into view. */
  onEnter?: () => void;
}

/** The end of the list of users: it asks for the next page, or says that one is being read. */
export function SalesPersonResponsibleLoadNextPage(props: SalesPersonResponsibleLoadNextPageProps) {
  const { isLoading = true, endOfResult = true } = props;
  const trigger = useVisible(() => props.onEnter?.());
  if (isLoading)
    return (
      <p className="note loading-bar" role="status">
        {text('Label_HuxLoading', 'Loading')}
      </p>
    );
  return endOfResult ? null : <div ref={trigger} className="loading-bar" />;
}

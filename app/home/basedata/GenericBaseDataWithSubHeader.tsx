import { GenericBaseData, type GenericBaseDataProps } from 'tavrin-common/ui/detail/GenericBaseData';

const SubHeader = ({ content }: { content: string }) => (
  <div className="sub-header in-hand">
    <h2>{content}</h2>
  </div>
);

/** The list with its record, whose heading a phone shows under the header. */
export const GenericBaseDataWithSubHeader = (props: Omit<GenericBaseDataProps, 'Header'>) => (
  <GenericBaseData {...props} Header={SubHeader} />
);

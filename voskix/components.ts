// One line for each control. What is exported here is a member of `Vosk.components`; a control that has only its
// plugin in public is just imported.
import './fields/clearable/Clearable';
import './fields/revealtext/RevealText';
import './fields/trackdirty/Trackdirty';
import './motion/arrange/Arrange';
import './overlays/notificationbadge/NotificationBadge';

export { Tmpl } from './core/Tmpl';
export { CompositeForm } from './fields/compositeform/CompositeForm';
export { Dropdown } from './fields/dropdown/Dropdown';
export { FormCompact } from './fields/formcompact/FormCompact';
export { ListFilter } from './fields/listfilter/ListFilter';
export { Tag } from './fields/tag/Tag';
export { TagList } from './fields/taglist/TagList';
export { Textarea } from './fields/textarea/Textarea';
export { MaskInput } from './masks/maskinput/MaskInput';
export { Drag } from './motion/drag/Drag';
export { VirtualScroll } from './motion/virtualscroll/VirtualScroll';
export { ExpandableArea } from './navigation/expandablearea/ExpandableArea';
export { Button } from './overlays/button/Button';
export { ButtonSet } from './overlays/buttonset/ButtonSet';
export { Icon } from './overlays/icon/Icon';
export { PopupMenu } from './overlays/popupmenu/PopupMenu';
export { Toast } from './overlays/toast/Toast';
export { Tooltip } from './overlays/tooltip/Tooltip';

import './validation/plugins';

export { Autocomplete } from './fields/autocomplete/Autocomplete';
export { MultiSelect } from './fields/multiselect/MultiSelect';
export { SearchField } from './fields/searchfield/SearchField';
export { About } from './overlays/about/About';
export { BusyIndicator } from './overlays/busyindicator/BusyIndicator';
export { Message } from './overlays/message/Message';
export { Modal } from './overlays/modal/Modal';
export { Notification } from './overlays/notification/Notification';
export { Popdown } from './overlays/popdown/Popdown';
export { Validator } from './validation/Validator';

import './fields/fieldfilter/FieldFilter';
import './fields/fieldoptions/FieldOptions';
import './fields/fileupload/FileUpload';
import './fields/fileuploadadvanced/FileUploadAdvanced';
import './fields/progress/Progress';

export { Calendar } from './dates/calendar/Calendar';
export { CalendarToolbar } from './dates/calendartoolbar/CalendarToolbar';
export { DatePicker } from './dates/datepicker/DatePicker';
export { MonthView } from './dates/monthview/MonthView';
export { TimePicker } from './dates/timepicker/TimePicker';
export { WeekView } from './dates/weekview/WeekView';
export { EmptyMessage } from './lists/emptymessage/EmptyMessage';
export { ListView } from './lists/listview/ListView';
export { Accordion } from './navigation/accordion/Accordion';
export { Pager } from './navigation/pager/Pager';

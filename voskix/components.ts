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
export { ColorPicker } from './fields/colorpicker/ColorPicker';
export { Spinbox } from './fields/spinbox/Spinbox';
export { EmptyMessage } from './lists/emptymessage/EmptyMessage';
export { ListView } from './lists/listview/ListView';
export { MultiTabs } from './lists/multitabs/MultiTabs';
export { Tabs } from './lists/tabs/Tabs';
export { Tree } from './lists/tree/Tree';
export { Accordion } from './navigation/accordion/Accordion';
export { Hyperlink } from './navigation/hyperlink/Hyperlink';
export { Pager } from './navigation/pager/Pager';

import './charts/plugin';

export { Bar } from './charts/bar/Bar';
export { Bullet } from './charts/bullet/Bullet';
export { Column } from './charts/column/Column';
export { CompletionChart } from './charts/completionchart/CompletionChart';
export { Line } from './charts/line/Line';
export { Pie } from './charts/pie/Pie';
export { Radar } from './charts/radar/Radar';
export { Sparkline } from './charts/sparkline/Sparkline';
export { StepChart } from './charts/stepchart/StepChart';
export { Treemap } from './charts/treemap/Treemap';
export { Datagrid } from './datagrid/Datagrid';
export { Lookup } from './datagrid/lookup/Lookup';
export { Slider } from './fields/slider/Slider';
export { Toolbar } from './navigation/toolbar/Toolbar';
export { ToolbarFlex } from './navigation/toolbarflex/ToolbarFlex';

import './editor/Editor';

export { FontPicker, FontPickerStyle } from './editor/fontpicker/FontPicker';

import './lists/scrollaction/ScrollAction';
import './navigation/signin/SignIn';

export { ListDetail } from './lists/listdetail/ListDetail';
export { Wizard } from './lists/wizard/Wizard';
export { Splitter } from './navigation/splitter/Splitter';
export { SwipeAction } from './navigation/swipeaction/SwipeAction';

import './fields/swaplist/SwapList';
import './navigation/homepage/Homepage';

export { ListBuilder } from './fields/listbuilder/ListBuilder';
export { Stepprocess } from './lists/stepprocess/Stepprocess';
export { ActionSheet } from './navigation/actionsheet/ActionSheet';
export { ApplicationMenu } from './navigation/applicationmenu/ApplicationMenu';
export { Blockgrid } from './navigation/blockgrid/Blockgrid';
export { Breadcrumb } from './navigation/breadcrumb/Breadcrumb';
export { Cards } from './navigation/cards/Cards';
export { ContextualActionPanel } from './navigation/contextualactionpanel/ContextualActionPanel';
export { Header } from './navigation/header/Header';
export { ModuleNav } from './navigation/modulenav/ModuleNav';
export { ModuleNavSettings } from './navigation/modulenavsettings/ModuleNavSettings';
export { ModuleNavSwitcher } from './navigation/modulenavswitcher/ModuleNavSwitcher';

import './navigation/circlepager/CirclePager';
import './navigation/hierarchy/Hierarchy';

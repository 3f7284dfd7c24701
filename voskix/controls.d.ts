/**
 * The library's controls by the names of their plugins: this types the plugins and `controlOf`. A further control
 * adds itself in its own file: `declare global { interface VoskControls { gauge: Gauge } }`.
 */
interface VoskControls {
  about: import('./overlays/about/About').About;
  busyindicator: import('./overlays/busyindicator/BusyIndicator').BusyIndicator;
  button: import('./overlays/button/Button').Button;
  buttonset: import('./overlays/buttonset/ButtonSet').ButtonSet;
  icon: import('./overlays/icon/Icon').Icon;
  message: import('./overlays/message/Message').Message;
  modal: import('./overlays/modal/Modal').Modal;
  notification: import('./overlays/notification/Notification').Notification;
  notificationbadge: import('./overlays/notificationbadge/NotificationBadge').NotificationBadge;
  popdown: import('./overlays/popdown/Popdown').Popdown;
  popupmenu: import('./overlays/popupmenu/PopupMenu').PopupMenu;
  toast: import('./overlays/toast/Toast').Toast;
  tooltip: import('./overlays/tooltip/Tooltip').Tooltip;
  mask: import('./masks/maskinput/MaskInput').MaskInput;
  validate: import('./validation/Validator').Validator;
  arrange: import('./motion/arrange/Arrange').Arrange;
  drag: import('./motion/drag/Drag').Drag;
  place: import('./motion/place/Place').Place;
  virtualscroll: import('./motion/virtualscroll/VirtualScroll').VirtualScroll;
  hideFocus: import('./core/hidefocus/HideFocus').HideFocus;
  personalize: import('./themes/personalize/Personalize').Personalize;
  calendar: import('./dates/calendar/Calendar').Calendar;
  calendartoolbar: import('./dates/calendartoolbar/CalendarToolbar').CalendarToolbar;
  datepicker: import('./dates/datepicker/DatePicker').DatePicker;
  monthview: import('./dates/monthview/MonthView').MonthView;
  timepicker: import('./dates/timepicker/TimePicker').TimePicker;
  weekview: import('./dates/weekview/WeekView').WeekView;
  autocomplete: import('./fields/autocomplete/Autocomplete').Autocomplete;
  colorpicker: import('./fields/colorpicker/ColorPicker').ColorPicker;
  dropdown: import('./fields/dropdown/Dropdown').Dropdown;
  fieldfilter: import('./fields/fieldfilter/FieldFilter').FieldFilter;
  fieldoptions: import('./fields/fieldoptions/FieldOptions').FieldOptions;
  fileupload: import('./fields/fileupload/FileUpload').FileUpload;
  fileuploadadvanced: import('./fields/fileuploadadvanced/FileUploadAdvanced').FileUploadAdvanced;
  formcompact: import('./fields/formcompact/FormCompact').FormCompact;
  listbuilder: import('./fields/listbuilder/ListBuilder').ListBuilder;
  multiselect: import('./fields/multiselect/MultiSelect').MultiSelect;
  progress: import('./fields/progress/Progress').Progress;
  searchfield: import('./fields/searchfield/SearchField').SearchField;
  slider: import('./fields/slider/Slider').Slider;
  spinbox: import('./fields/spinbox/Spinbox').Spinbox;
  swaplist: import('./fields/swaplist/SwapList').SwapList;
  tag: import('./fields/tag/Tag').Tag;
  taglist: import('./fields/taglist/TagList').TagList;
  textarea: import('./fields/textarea/Textarea').Textarea;
  trackdirty: import('./fields/trackdirty/Trackdirty').Trackdirty;
  accordion: import('./navigation/accordion/Accordion').Accordion;
  actionsheet: import('./navigation/actionsheet/ActionSheet').ActionSheet;
  applicationmenu: import('./navigation/applicationmenu/ApplicationMenu').ApplicationMenu;
  blockgrid: import('./navigation/blockgrid/Blockgrid').Blockgrid;
  breadcrumb: import('./navigation/breadcrumb/Breadcrumb').Breadcrumb;
  cards: import('./navigation/cards/Cards').Cards;
  circlepager: import('./navigation/circlepager/CirclePager').CirclePager;
  contextualactionpanel: import('./navigation/contextualactionpanel/ContextualActionPanel').ContextualActionPanel;
  expandablearea: import('./navigation/expandablearea/ExpandableArea').ExpandableArea;
  header: import('./navigation/header/Header').Header;
  hierarchy: import('./navigation/hierarchy/Hierarchy').Hierarchy;
  homepage: import('./navigation/homepage/Homepage').Homepage;
  hyperlink: import('./navigation/hyperlink/Hyperlink').Hyperlink;
  modulenav: import('./navigation/modulenav/ModuleNav').ModuleNav;
  modulenavsettings: import('./navigation/modulenavsettings/ModuleNavSettings').ModuleNavSettings;
  modulenavswitcher: import('./navigation/modulenavswitcher/ModuleNavSwitcher').ModuleNavSwitcher;
  pager: import('./navigation/pager/Pager').Pager;
  splitter: import('./navigation/splitter/Splitter').Splitter;
  swipeaction: import('./navigation/swipeaction/SwipeAction').SwipeAction;
  toolbar: import('./navigation/toolbar/Toolbar').Toolbar;
  toolbarflex: import('./navigation/toolbarflex/ToolbarFlex').ToolbarFlex;
  toolbarflexitem: import('./navigation/toolbarflexitem/ToolbarFlexItem').ToolbarFlexItem;
  emptymessage: import('./lists/emptymessage/EmptyMessage').EmptyMessage;
  listdetail: import('./lists/listdetail/ListDetail').ListDetail;
  listview: import('./lists/listview/ListView').ListView;
  multitabs: import('./lists/multitabs/MultiTabs').MultiTabs;
  scrollaction: import('./lists/scrollaction/ScrollAction').ScrollAction;
  stepprocess: import('./lists/stepprocess/Stepprocess').Stepprocess;
  tabs: import('./lists/tabs/Tabs').Tabs;
  tree: import('./lists/tree/Tree').Tree;
  wizard: import('./lists/wizard/Wizard').Wizard;
  datagrid: import('./datagrid/Datagrid').Datagrid;
  lookup: import('./datagrid/lookup/Lookup').Lookup;
  editor: import('./editor/Editor').Editor;
  fontpicker: import('./editor/fontpicker/FontPicker').FontPicker;
  chart: import('./charts/Chart').Chart;
  stepchart: import('./charts/stepchart/StepChart').StepChart;
  treemap: import('./charts/treemap/Treemap').Treemap;
  popover: import('./overlays/tooltip/Tooltip').Tooltip;
  toolbarsearchfield: import('./fields/searchfield/SearchField').SearchField;
  verticaltabs: import('./lists/tabs/Tabs').Tabs;
}
type VoskPlugins<Q> = {
  [K in keyof VoskControls]: (settings?: import('./core/settings').Given<VoskControls[K]['settings']>) => Q;
};
// A plugin that is no control, or takes more than settings, is declared in the file that defines it.
interface JQuery<TElement = HTMLElement> extends VoskPlugins<JQuery<TElement>> {}

/** What a page may set before the library loads. */
declare var VoskConfig:
  | { readonly renderLoop?: { readonly noAutoStart?: boolean }; readonly nonce?: unknown }
  | undefined;

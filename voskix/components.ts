// One line for each control. What is exported here is a member of `Vosk.components`; a control that has only its
// plugin in public is just imported.
import './fields/clearable/Clearable';
import './fields/revealtext/RevealText';
import './fields/trackdirty/Trackdirty';
import './motion/arrange/Arrange';
import './overlays/notificationbadge/NotificationBadge';

export { Tmpl } from './core/Tmpl';
export { CompositeForm } from './fields/compositeform/CompositeForm';
export { FormCompact } from './fields/formcompact/FormCompact';
export { ListFilter } from './fields/listfilter/ListFilter';
export { Tag } from './fields/tag/Tag';
export { TagList } from './fields/taglist/TagList';
export { Textarea } from './fields/textarea/Textarea';
export { MaskInput } from './masks/maskinput/MaskInput';
export { Drag } from './motion/drag/Drag';
export { VirtualScroll } from './motion/virtualscroll/VirtualScroll';
export { ExpandableArea } from './navigation/expandablearea/ExpandableArea';
export { Icon } from './overlays/icon/Icon';

export * from './AlertDialog';
export { Avatar } from './Avatar';
export { alertDialog, chooseDialog, confirmDialog, promptDialog } from './ask';
export * from './Brand';
export * from './Button';
export * from './Checkbox';
export * from './Choices';
export * from './CodeBoxes';
export { ContextMenu } from './ContextMenu';
export { cn } from './cn';
export {
  DateGrid,
  DatePicker,
  dayAfterKey,
  focusDay,
  monthWeeks,
} from './DateGrid';
export { DecimalInput } from './DecimalInput';
export {
  Dialog,
  DialogClose,
  DialogFooter,
  DialogText,
  DialogTitle,
  focusPanel,
  reachByKeyboard,
  SideDrawer,
} from './Dialog';
export { Disclosure } from './Disclosure';
export { DropNotice } from './DropNotice';
export { FailureMark } from './FailureMark';
export { Field, FieldName, Input, Label, Select } from './Fields';
export { FileTypeIcon } from './FileTypeIcon';
export { FilteredInput } from './FilteredInput';
export { Checked, FieldError, Form, useProblem } from './Form';
export { FLOATING } from './floating';
export { InlineRename } from './InlineRename';
export { getInitials, initialsGround } from './initials';
export { KeyCap } from './KeyCap';
export { keepHeight } from './keep-height';
export { ListEnd } from './ListEnd';
export { useListCursor } from './list-cursor';
export {
  Menu,
  MenuCaption,
  MenuCheckbox,
  MenuItem,
  MenuNote,
  MenuRow,
  MenuSearch,
  MenuSeparator,
} from './Menu';
export { OfferCard } from './OfferCard';
export { OvertakenNote } from './OvertakenNote';
export { PickList, type PickListProps } from './PickList';
export * from './Popover';
export * from './ScreenSkeletons';
export * from './ScrollArea';
export { ClearButton, SearchField } from './SearchField';
export { SearchList, SearchSelect } from './SearchSelect';
export { SettingsSection } from './SettingsSection';
export { Loading, MessageListSkeleton, MessageRowSkeleton, Skeleton } from './Skeletons';
export { DotSpinner, Dots, SquareSpinner } from './Spinners';
export * from './States';
export { SwitchRow } from './SwitchRow';
export * from './Tabs';
export { TextArea } from './TextArea';
export { Tooltip } from './Tooltip';
export { UnreadCount, UnreadDot } from './UnreadCount';
export { copyText, useCopy } from './use-copy';
export * from './VirtualList';

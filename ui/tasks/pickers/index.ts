/** What the task screens choose with. Each picker opens at the control that it is given as its child. */
export {
  CheckMark as PickerCheckbox,
  MenuCaption as PickerHeader,
  MenuRow as PickerRow,
} from '../../core/controls';
export { AssigneePicker } from './AssigneePicker';
export { LabelPicker } from './LabelPicker';
export { PriorityPicker } from './PriorityPicker';
export { type ProjectOption, ProjectPicker } from './ProjectPicker';
export { StatusMenu } from './StatusMenu';
export { type TaskDates, TaskDatesPopover } from './TaskDatesPopover';
export { LabelDot, TaskLabelChip } from './TaskLabelChip';

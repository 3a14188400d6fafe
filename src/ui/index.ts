/**
 * The component kit. `AgentIcon` and the plain `Icon` are in `icons/`; `QrCode` and
 * `DateTimePicker` bring a library each, so they are imported by themselves.
 */
import './icons/allGlyphs';

export { Button } from './controls/Button';
export { CaptchaImage } from './controls/CaptchaImage';
export { Checkbox, CheckMark } from './controls/Checkbox';
export { ChipRow } from './controls/ChipRow';
export { Choices, type ChoicesProps } from './controls/Choices';
export { FilterChip } from './controls/FilterChip';
export { IconButton } from './controls/IconButton';
export { Input, Textarea } from './controls/Input';
export { Radio, RadioCard } from './controls/Radio';
export { SearchBar } from './controls/SearchBar';
export { SearchInput } from './controls/SearchInput';
export { SegmentedControl, SegmentedControl as Tabs } from './controls/SegmentedControl';
export { Labelled, SelectField } from './controls/SelectField';
export { SwitchRow, Toggle } from './controls/SwitchRow';
export { TabStrip } from './controls/TabStrip';
export { TextButton } from './controls/TextButton';
export { AntdIcon } from './icons/AntdIcon';
export { AppIcon } from './icons/AppIcon';
export { Avatar } from './lists/Avatar';
export { Badge } from './lists/Badge';
export { besideField } from './lists/besideField';
export { Divider } from './lists/Divider';
export { ListRow } from './lists/ListRow';
export { QueryList } from './lists/QueryList';
export { SectionHeader } from './lists/SectionHeader';
export { RowSection, SettingsRow, SettingsSection } from './lists/Settings';
export { sideways, sidewaysStrip } from './lists/sideways';
export { useNewest } from './lists/useNewest';
export { useSearchedList } from './lists/useSearchedList';
export { Answers } from './overlays/Answers';
export { AppModal, AppModal as Modal } from './overlays/AppModal';
export { BottomSheet } from './overlays/BottomSheet';
export { type Choice, choose } from './overlays/choose';
export { confirm } from './overlays/confirm';
export { OverlayHost } from './overlays/OverlayHost';
export { Snackbar } from './overlays/Snackbar';
export { showToast, withNotice } from './overlays/showToast';
export { TextDialog } from './overlays/TextDialog';
export { Toast } from './overlays/Toast';
export { useDismiss } from './overlays/useDismiss';
export { ColumnDialog } from './pickers/ColumnDialog';
export { ColumnPicker } from './pickers/ColumnPicker';
export { MonthBar, MonthCalendar } from './pickers/MonthCalendar';
export { AboveKeyboard } from './screens/AboveKeyboard';
export { ActionBar } from './screens/ActionBar';
export { BackButton } from './screens/BackButton';
export { FormColumn } from './screens/FormColumn';
export { Overwritten } from './screens/Overwritten';
export { SaveBar } from './screens/SaveBar';
export { GroupedScreen, Screen } from './screens/Screen';
export { ScreenHeader } from './screens/ScreenHeader';
export { useAction, useIsOpen } from './screens/useAction';
export {
  Empty,
  Empty as EmptyState,
  MessageEmpty,
  NetworkError,
  SearchEmpty,
} from './states/Empty';
export { LoadFailure } from './states/LoadFailure';
export { Loading, LoadingSpinner, LoadingSpinner as LoadingState } from './states/Loading';
export { PageSpinner } from './states/PageSpinner';
export { QueryFallback, QueryView } from './states/QueryView';
export { Skeleton } from './states/Skeleton';
export { AppText } from './text/AppText';
export { LongText } from './text/LongText';
export { startOf } from './text/portions';
export { Tag } from './text/Tag';
export { type AppTheme, ThemeProvider, useAppTheme, useThemedStyles } from './theme/theme';

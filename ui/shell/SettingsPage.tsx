import { PlaceholderScreen } from './PlaceholderScreen';

export function SettingsPage() {
  return <PlaceholderScreen name="The settings page" />;
}

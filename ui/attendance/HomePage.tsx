import { PlaceholderScreen } from '../shell';

export function HomePage() {
  return <PlaceholderScreen name="Home" />;
}

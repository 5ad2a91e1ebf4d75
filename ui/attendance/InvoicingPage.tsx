import { PlaceholderScreen } from '../shell';

export function InvoicingPage() {
  return <PlaceholderScreen name="Invoicing" />;
}

import { CircleAlert } from 'lucide-react';

/** In lists: something of the employee's waits there, and goes nowhere without them. */
export const FailureMark = ({ label }: { label: string }) => (
  <span role="img" aria-label={label} title={label} className="text-danger-ink">
    <CircleAlert className="size-3.5" />
  </span>
);

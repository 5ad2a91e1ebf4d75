import { CircleCheck } from 'lucide-react';
import { CodeBoxes } from '../../core/controls';
import { ViewForm } from '../ViewForm';
import { codeProblem, type StepProps } from './fields';

export function CodeStep({ fields, onChange, notice, ...rest }: StepProps & { notice: string }) {
  return (
    <ViewForm
      {...rest}
      title="Verify Your Email"
      text={`Enter the code sent to ${fields.email}`}
      submit="Verify Code"
      ready={!codeProblem(fields)}
      back="Back"
    >
      {notice && (
        <p
          role="status"
          className="flex items-center gap-2 rounded-md bg-brand-tint px-3 py-2.5 text-sm text-brand-pressed"
        >
          <CircleCheck />
          {notice}
        </p>
      )}
      <div>
        <p className="mb-1.5 text-sm font-medium">Verification Code</p>
        <CodeBoxes
          label="Verification Code"
          value={fields.code}
          onChange={(code) => onChange({ code })}
          pasteInto="first"
        />
      </div>
    </ViewForm>
  );
}

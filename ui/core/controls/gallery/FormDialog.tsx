/*
 * Opens a dialog with a form whose submit raises a toast and closes it again. Only the hours and
 * the time zone are held in state here; the other fields keep their own values, and nothing reads
 * them on submit.
 */
import { useState } from 'react';
import { formatTimezoneLabel, getTimezoneOptions } from '../../time';
import { toast } from '../../toast';
import { Button } from '../Button';
import { DecimalInput } from '../DecimalInput';
import { Dialog, DialogFooter, DialogTitle } from '../Dialog';
import { Field, Input } from '../Fields';
import { Form } from '../Form';
import { SearchSelect } from '../SearchSelect';
import { TextArea } from '../TextArea';

/**
 * A function rather than a list, so the zones are not worked out when the module loads. The raw
 * zone name goes along as words, next to the label that is shown.
 */
const ZONES = () =>
  getTimezoneOptions().map((zone) => ({ value: zone, label: formatTimezoneLabel(zone), words: zone }));

/** Everything that a form asks for, in a dialog: it says itself what is missing. */
export function FormDialog() {
  const [isOpen, setOpen] = useState(false);
  // Kept as text and not as a number. Like the zone, it lives outside the dialog, so closing or
  // cancelling does not set it back.
  const [hours, setHours] = useState('0');
  const [zone, setZone] = useState('Europe/London');
  const close = () => setOpen(false);
  return (
    <>
      <Button variant="outline" onClick={() => setOpen(true)}>
        Open a form
      </Button>
      <Dialog open={isOpen} onClose={close}>
        <DialogTitle>New visit</DialogTitle>
        <Form
          onSubmit={() => {
            // The form's values are not passed on; the toast is the whole result.
            toast.success('Visit planned');
            close();
          }}
        >
          <div className="mt-5 space-y-4">
            <Field label="Place">
              <Input dense required />
            </Field>
            <Field label="Email of the contact">
              <Input dense required type="email" />
            </Field>
            <Field label="Hours">
              <DecimalInput value={hours} onChange={setHours} />
            </Field>
            <SearchSelect label="Time zone" value={zone} onChange={setZone} choices={ZONES}>
              {formatTimezoneLabel(zone)}
            </SearchSelect>
            <Field label="What is to be done">
              <TextArea grows className="max-h-40 min-h-16" />
            </Field>
          </div>
          <DialogFooter>
            <Button variant="outline" onClick={close}>
              Cancel
            </Button>
            <Button type="submit">Plan</Button>
          </DialogFooter>
        </Form>
      </Dialog>
    </>
  );
}

/*
 * Shows the assistant's switches and custom instructions and saves them without silently replacing
 * what was written elsewhere. Switches are saved at once; instructions are a kept draft until
 * "Save". The draft remembers which saved text it was begun from, and saving first asks the server
 * and compares. If the two differ, the settings are read again, and the form then shows both texts
 * and lets the employee choose.
 */
import { useEffect, useId, useState } from 'react';
import { Button, OvertakenNote, SwitchRow, TextArea } from '../../core/controls';
import { useSubmit } from '../../core/controls/use-submit';
import { networkManager } from '../../core/network';
import { OFFLINE_TEXT } from '../../core/request';
import { useKeptForm } from '../../core/session/use-kept-form';
import { toast } from '../../core/toast';
import { accountIsKnown } from '../backend/sync';
import { currentScope } from '../core/scope';
import {
  type AssistantSettings,
  CUSTOM_INSTRUCTIONS_MAX,
  readAssistantSettings,
  saveAssistantSettings,
} from '../core/settings';
import { AssistantSettingsSection } from './AssistantSettingsSection';

/**
 * Each first word is a key of the settings, and as const keeps it exact, so it can both read the
 * value and name the change.
 */
const SWITCHES = [
  [
    'workDataEnabled',
    'Use my work data',
    'Let Rivive read your tasks, calendar, attendance and chats to answer.',
  ],
  [
    'dailyBriefing',
    'Daily briefing',
    'A short rundown of your day the first time you open Rivive each morning.',
  ],
  ['chatAgent', '@Rivive in chats', 'Answer when you tag @Rivive in team chat, threads or task chat.'],
] as const;

/** The settings as they are kept, and how to change some of them. */
function useAssistantSettings() {
  const [settings, setSettings] = useState(() => readAssistantSettings());
  const readAgain = () => setSettings(readAssistantSettings());

  // The employee may have changed them on another device.
  useEffect(() => {
    // Shows the settings of this device first and reads them again when the account's have come.
    void accountIsKnown().then(() => setSettings(readAssistantSettings()));
  }, []);

  function change(changes: Partial<AssistantSettings>): boolean {
    // Lays the change over the settings as they are stored now, and not over the copy on the
    // screen. Otherwise a switch pressed here could undo what another tab has saved since.
    const isKept = saveAssistantSettings({ ...readAssistantSettings(), ...changes });
    if (!isKept) toast.error("Couldn't save", "There isn't enough storage on this device.");
    // Also after a failure, so that the switch goes back to what is really kept.
    readAgain();
    return isKept;
  }
  return { settings, change, readAgain };
}

interface CustomInstructionsProps {
  saved: string;
  /** Told that somebody begins to write, or goes on. */
  onBegin(): void;
  /** Told that others were saved meanwhile, as in another tab. */
  onOvertaken(): void;
  /** Returns whether they were kept. */
  onSave(text: string): boolean;
}

interface Instructions {
  /** While it differs from what is saved. */
  typed?: string;
  /** What was saved when it was begun. */
  of?: string;
}
const isWritten = ({ typed }: Instructions): boolean => typed !== undefined;

function CustomInstructions({ saved, onBegin, onOvertaken, onSave }: CustomInstructionsProps) {
  const id = useId();
  // The draft outlives the page. The last function tells when a kept one has become the saved text
  // and is no longer needed.
  const { form, change, latest } = useKeptForm<Instructions>(
    'assistant_instructions',
    () => ({}),
    isWritten,
    // Whoever presses "Save" may leave before the server has answered.
    ({ typed }) => typed === saved,
  );
  const { submitting, submit } = useSubmit("Couldn't save");
  // With no draft, the text it is based on is simply the saved one, and follows it.
  const { typed, of = saved } = form;
  const text = typed ?? saved;
  // Say "A" was saved, "B" is typed, and then "C" is saved elsewhere: the text and its base both
  // differ from "C", so there is a conflict. If the other side had saved "B" too, the texts would
  // agree and there would be none.
  const isOvertaken = text !== saved && of !== saved;
  const forget = () => change({ typed: undefined, of: undefined });
  // Typing back to the saved text ends the draft. Otherwise the base is carried along unchanged
  // with each key, because taking the newest saved text instead would hide that it was replaced.
  const write = (next: string) => (next === saved ? forget() : change({ typed: next, of }));

  function keep(): void {
    // save waits for the server before it comes here, and the text of its render may be old by
    // then, so the latest draft is taken. If storing fails, the draft stays.
    if (!onSave(latest().typed ?? text)) return;
    forget();
    toast.success('Saved', 'Rivive will follow these from your next message.');
  }
  async function save(): Promise<void> {
    // Others may have been saved on another device while these were written: without a connection they would go unseen.
    if (!networkManager.isOnline) return void toast.error("Couldn't save", OFFLINE_TEXT);
    // Held from before the wait, so that a change of scope during it can be noticed.
    const { signal } = currentScope();
    // The 0 asks for a fresh answer and not one from earlier, which brings in what another device
    // has saved.
    await accountIsKnown(0);
    // The scope has changed, and these instructions must not be saved into the next one.
    if (signal.aborted) return;
    // Compared with the text the draft was begun from, not with the one on the screen. When they
    // differ nothing is stored: the parent reads again, the saved text changes, and the conflict
    // note appears. Its "keep" calls keep directly, without this comparison.
    if (readAssistantSettings().customInstructions === of) keep();
    else onOvertaken();
  }

  return (
    <div className="mt-6">
      <label htmlFor={id} className="block text-sm font-medium">
        Custom instructions
      </label>
      <p id={`${id}-hint`} className="mb-2 text-xs text-faint">
        Anything Rivive should always keep in mind, like how you like answers written or what you focus on.
      </p>
      <TextArea
        id={id}
        aria-describedby={`${id}-hint`}
        rows={4}
        maxLength={CUSTOM_INSTRUCTIONS_MAX}
        placeholder="e.g. Keep answers short. I lead the mobile team, so mention anything blocking an app release first."
        value={text}
        onFocus={onBegin}
        onChange={(event) => write(event.currentTarget.value)}
      />
      <div className="mt-2 flex items-center justify-between">
        <span className="text-xs text-faint tabular-nums">
          {text.length}/{CUSTOM_INSTRUCTIONS_MAX}
        </span>
        <Button
          disabled={text === saved || isOvertaken}
          working={submitting}
          onClick={() => void submit(save)}
        >
          Save
        </Button>
      </div>
      {isOvertaken && (
        <OvertakenNote what="These were changed elsewhere meanwhile." onKeep={keep} onTake={forget}>
          <p className="wrap-anywhere whitespace-pre-wrap">{saved || 'They are empty there.'}</p>
        </OvertakenNote>
      )}
    </div>
  );
}

/**
 * Holds the settings for both the switches and the instructions, so a fresh reading caused by
 * either one updates the other as well.
 */
export function Preferences() {
  const { settings, change, readAgain } = useAssistantSettings();
  return (
    <AssistantSettingsSection title="Preferences">
      <div className="divide-y divide-line rounded-lg border border-line">
        {SWITCHES.map(([name, label, text]) => (
          <SwitchRow
            key={name}
            label={label}
            text={text}
            checked={settings[name]}
            onChange={(on) => change({ [name]: on })}
          />
        ))}
      </div>
      <CustomInstructions
        saved={settings.customInstructions}
        // They may have been written on another device since this page was opened.
        onBegin={() => void accountIsKnown(0).then(readAgain)}
        onOvertaken={readAgain}
        onSave={(customInstructions) => change({ customInstructions })}
      />
    </AssistantSettingsSection>
  );
}

/*
 * Puts the assistant's settings sections under one heading, from what the employee sets to what
 * the assistant has done. It passes them nothing: each section reads and changes its own data.
 */
import { ActionLog } from './ActionLog';
import { AnswerFeedback } from './AnswerFeedback';
import { CompanyKnowledge } from './CompanyKnowledge';
import { Preferences } from './Preferences';
import { Usage } from './Usage';

export function AssistantSettingsTab() {
  return (
    <>
      <header className="py-6">
        <h2 className="text-lg font-semibold">AI Assistant</h2>
        <p className="mt-0.5 text-sm text-quiet">
          How Rivive works for you, what it knows about the company, and what it has done.
        </p>
      </header>
      <Preferences />
      <CompanyKnowledge />
      <Usage />
      <ActionLog />
      <AnswerFeedback />
    </>
  );
}

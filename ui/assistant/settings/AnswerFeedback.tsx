/*
 * Counts the votes on answers and lists the latest ones that were not up, newest first. The votes
 * come through useLog, so a new one shows while the page is open.
 */
import { renderEmojiGlyphs } from '../../core/emoji';
import { listAnswerFeedback } from '../core/actions';
import { cut } from '../core/words';
import { AssistantSettingsSection } from './AssistantSettingsSection';
import { formatLogTime } from './formats';
import { useLog } from './use-log';

const VOTES_SHOWN = 5;
const LONGEST_QUESTION = 120;

/**
 * A question of exactly 120 characters stays whole. A longer one is cut, and its trailing space
 * goes so that the ellipsis follows a word directly.
 */
const beginningOf = (question: string): string =>
  question.length > LONGEST_QUESTION ? `${cut(question, LONGEST_QUESTION).trimEnd()}…` : question;

export function AnswerFeedback() {
  const votes = useLog(listAnswerFeedback);
  // Whatever is not 'up' counts as down, so the two numbers add up to all votes: up, down, up,
  // down gives 2 and 2.
  const down = votes.filter(({ vote }) => vote !== 'up');
  return (
    <AssistantSettingsSection title="Your feedback">
      <p className="flex items-center gap-1.5 text-sm font-medium">
        {renderEmojiGlyphs(`👍 ${votes.length - down.length} · 👎 ${down.length}`, 16)}
      </p>
      {down.length > 0 && (
        <ul className="mt-2 space-y-1 text-sm wrap-anywhere text-quiet">
          {down
            .slice(-VOTES_SHOWN)
            .reverse()
            .map(({ messageId, question, at }) => (
              <li key={messageId}>
                “{beginningOf(question) || '(no question)'}” ·{' '}
                <time dateTime={at} className="whitespace-nowrap text-faint">
                  {formatLogTime(at)}
                </time>
              </li>
            ))}
        </ul>
      )}
    </AssistantSettingsSection>
  );
}

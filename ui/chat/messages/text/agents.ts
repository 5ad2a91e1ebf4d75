import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { MentionCandidate } from './MentionList';

/** With this begins what the assistant writes in the name of the one who tagged it. Every client of the company knows it. */
export const ASSISTANT_HEAD = '**GPT**';

/** For a time it began with the product's name. */
export const isByAssistant = (message: string): boolean => /^\*\*(?:GPT|Rivive)\*\*/.test(message);

/** The name that the workspace's task agent has in chat. */
export const AGENT_DISPLAY_NAME = 'GPT';

/** The task agent's messages may carry the product's name for it. */
export const normalizeAgentName = (name: string): string =>
  /^\s*rivive\s+tasks(\s+ai)?\s*$/i.test(name) ? AGENT_DISPLAY_NAME : name;

type Guest = () => MentionCandidate | undefined;
const guests = createStore<{ guest?: Guest }>(() => ({}));
/** Has every chat offer somebody who answers there without taking part. An agent that does take part comes first. */
export const offerInEveryChat = (guest: Guest): void => guests.setState({ guest });
export const guestInChats = (): MentionCandidate | undefined => guests.getState().guest?.();
/** Whether it is known yet if there is one. */
export const useIsGuestKnown = (): boolean => useStore(guests, ({ guest }) => guest !== undefined);

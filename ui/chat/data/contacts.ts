/** Brings the lists of conversations and channels from the server into this window's state. */
import { replaceEqualDeep } from '@tanstack/react-query';
import { coalesce } from '../../core/data/coalesce';
import { forgetOnWorkspaceChange, StaleAnswer } from '../../core/data/workspace';
import { imageCache, initializeProfileCache } from '../../core/images';
import { rememberGroupNames } from '../../core/people/group-names';
import { dmConversationOf, groupConversationOf } from './records/conversation';
import { contactRequests } from './requests/contacts';
import type { ChatState } from './state/chats';
import { chatStore, mergeResponse } from './store';

const setRest = (contacts: ChatState['contacts']): void => chatStore.setState({ contacts });

async function load(): Promise<void> {
  if (!chatStore.getState().conversations) setRest('loading');
  try {
    const { contacts, groups } = await mergeResponse(
      contactRequests.getContacts(),
      // Entries that say nothing new stay the same objects, so that nobody draws them again.
      (state, { contacts, groups }) => ({
        ...state,
        contacts: 'none',
        conversations: replaceEqualDeep(state.conversations, contacts.map(dmConversationOf)),
        groups: replaceEqualDeep(state.groups, groups.map(groupConversationOf)),
      }),
      ({ contacts, conversations, groups }, before) => ({ ...before, contacts, conversations, groups }),
    );
    rememberGroupNames(groups);
    initializeProfileCache(contacts as [], groups);
    const { conversations = [], groups: channels = [] } = chatStore.getState();
    void imageCache.preloadImages([...conversations, ...channels].map(({ avatar }) => avatar));
  } catch (error) {
    if (error instanceof StaleAnswer) return;
    if (chatStore.getState().contacts !== 'none') setRest('failed');
    throw error;
  }
}

let underWay: Promise<void> | undefined;

// What another company is asked for brings nothing here.
forgetOnWorkspaceChange(() => {
  underWay = undefined;
});

/** Loads the lists, once for all who ask meanwhile. Fails where the server cannot be asked. */
export function loadContacts(): Promise<void> {
  if (underWay) return underWay;
  const loading = load().finally(() => {
    if (underWay === loading) underWay = undefined;
  });
  underWay = loading;
  return loading;
}

/** Loads the lists anew, once for all reasons that come together. Where that fails, they stay. */
export const refreshContacts = coalesce(load);

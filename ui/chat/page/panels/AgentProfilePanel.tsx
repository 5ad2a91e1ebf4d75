/*
 * Draws the side panel that introduces an assistant. The slug of the given agent picks a fixed
 * profile from a table in the code, or a general one built around the agent's own name, so nothing
 * is loaded here and there is no waiting or failed state. The name then passes through
 * `normalizeAgentName` once and serves the avatar, the heading and the hint on how to ask.
 */
import { Check, Sparkles } from 'lucide-react';
import { AvatarWithFallback } from '../../../core/images';
import type { AgentTarget } from '../../messages/item/types';
import { AGENT_DISPLAY_NAME, normalizeAgentName } from '../../messages/text/agents';
import { PanelSection } from './EmployeeProfilePanel';
import { SidePanel } from './SidePanel';

interface AgentProfile {
  name: string;
  tagline: string;
  capabilities: readonly string[];
}

/**
 * Keys have to be in lower case, since `getAgentProfile` lowers the slug before it looks here. For
 * a slug that is listed, the name in the table wins over the one the agent came with.
 */
const AGENT_PROFILES: Readonly<Record<string, AgentProfile>> = {
  'rivive-tasks': {
    name: AGENT_DISPLAY_NAME,
    tagline: 'Task assistant for this workspace',
    capabilities: ['Create tasks from chat', 'Update tasks', 'List tasks'],
  },
};

/**
 * An unlisted slug still gets a profile. Its empty list of capabilities makes the panel leave out
 * the section on what the assistant can do, and an empty name is replaced by the general one.
 */
const getAgentProfile = (slug: string, name: string): AgentProfile =>
  AGENT_PROFILES[slug.toLowerCase()] ?? {
    name: name || 'AI Assistant',
    tagline: 'AI assistant in this workspace',
    capabilities: [],
  };

interface AgentProfilePanelProps {
  agent: AgentTarget;
  /** Lies over an open thread. */
  overlay?: boolean;
  onClose(): void;
}

/** What an assistant that takes part in a chat can do, and how to ask it. */
export function AgentProfilePanel({ agent, overlay, onClose }: AgentProfilePanelProps) {
  const profile = getAgentProfile(agent.slug, agent.name);
  // Normalized after the profile is chosen, so that names from the table and names from the agent
  // are treated alike.
  const name = normalizeAgentName(profile.name);
  return (
    <SidePanel title="Profile" overlay={overlay} onClose={onClose}>
      <div className="scroll-y min-h-0 flex-1">
        <div className="flex items-center gap-4 py-5 pr-3 pl-5">
          <AvatarWithFallback src={agent.avatar} name={name} size={60} radius={12} />
          <div className="min-w-0">
            <p className="truncate text-lg font-semibold">{name}</p>
            <p className="flex items-center gap-1.5 text-sm text-quiet">
              <Sparkles className="size-3.5" />
              AI assistant
            </p>
            <p className="mt-0.5 text-xs text-faint">{profile.tagline}</p>
          </div>
        </div>
        <PanelSection title="How to use">
          <p className="text-sm text-quiet">
            In a group message, type{' '}
            <span className="rounded-sm bg-brand-tint px-1 font-medium text-brand">@</span> and pick{' '}
            <span className="font-semibold text-ink">{name}</span> from the list to ask this assistant.
          </p>
        </PanelSection>
        {profile.capabilities.length > 0 && (
          <PanelSection
            title={
              <>
                <Sparkles className="text-faint" />
                What it can do
              </>
            }
          >
            <ul className="space-y-2 text-sm">
              {profile.capabilities.map((capability) => (
                <li key={capability} className="flex items-center gap-2">
                  <Check className="text-brand" />
                  {capability}
                </li>
              ))}
            </ul>
          </PanelSection>
        )}
      </div>
    </SidePanel>
  );
}

/*
 * Holds the table of settings tabs, from which the type of a tab's value is drawn, and the address
 * of the gradient logo.
 */
import { Bell, Building2, Gift, SlidersHorizontal, Sparkles } from 'lucide-react';
import gradientLogo from './gradient-logo.svg';

export const SETTINGS_TABS = [
  { value: 'preferences', label: 'Preferences', icon: <SlidersHorizontal /> },
  { value: 'notifications', label: 'Notifications', icon: <Bell /> },
  { value: 'ai', label: 'AI Assistant', icon: <Sparkles /> },
  { value: 'workspaces', label: 'Workspaces', icon: <Building2 /> },
  { value: 'referrals', label: 'Referrals', icon: <Gift /> },
] as const;

/**
 * `as const` keeps the values literal, so a tab added to the table joins this union by itself.
 */
export type SettingsTab = (typeof SETTINGS_TABS)[number]['value'];

export const GRADIENT_LOGO_URL = gradientLogo;

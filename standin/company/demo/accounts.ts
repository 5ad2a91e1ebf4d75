import { PASSWORD } from './people';

/** Whom to sign in as, and what is special about them. Every other colleague has the same password. */
export const accounts = [
  { email: 'ines.halvorsen@tarnfield.com', about: 'Two workspaces; a sign-in leads to Tarnfield.' },
  { email: 'rosalind.pike@tarnfield.com', about: 'Must choose between two workspaces.' },
  { email: 'chidi.nwosu@tarnfield.com', about: 'Must choose; one of the two workspaces is closed to him.' },
  { email: 'joost.vandermeulen@tarnfield.com', about: 'Is signed in on another device; the code is mailed.' },
  { email: 'mateus.barreto@tarnfield.com', about: 'Works in Recife, in the time of Recife.' },
  { email: 'piers.aldous@tarnfield.com', about: 'His account is disabled.' },
].map((account) => ({ ...account, password: PASSWORD }));

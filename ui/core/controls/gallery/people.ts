/*
 * Gives sample people as plain objects with a name and, for some, the address of a picture. The
 * addresses are put together while the module loads, so servers.api must be set by then.
 */
import { servers } from '../../config';

/** The demo company serves the pictures of its people; elsewhere their initials show. */
const picture = (file: string) => `${servers.api}/_/objects/tarnfield-files/people/${file}.svg`;

export const INES = { name: 'Ines Halvorsen' };
export const TOMASZ = { name: 'Tomasz Wrona' };
export const LEILA = { name: 'Leila Farrokh', src: picture('leila') };
export const HANA = { name: 'Hana Sakamoto', src: picture('hana') };
export const OWEN = { name: 'Owen Treharne', src: picture('owen') };
export const CHIDI = { name: 'Chidi Nwosu', src: picture('chidi') };
export const ROSALIND = { name: 'Rosalind Pike', src: picture('rosalind') };
export const MATEUS = { name: 'Mateus Barreto' };
/**
 * A name of four words: getInitials takes the first and the last, which gives JM.
 */
export const JOOST = { name: 'Joost van der Meulen' };
export const GRETA = { name: 'Greta Olofsson' };
export const YUSUF = { name: 'Yusuf Demirel' };
export const KONSTANTINOS = { name: 'Konstantinos Papadimitriou' };

export const EVERYBODY = [
  INES,
  TOMASZ,
  LEILA,
  HANA,
  OWEN,
  CHIDI,
  ROSALIND,
  MATEUS,
  JOOST,
  GRETA,
  YUSUF,
  KONSTANTINOS,
];

/*
 * Gathers the conversations of the demo into one list and generates those of a second company,
 * whose people are 201 and up. Its channels come from a list of names, and their numbers follow
 * from the position in that list. The names and the first number are exported, so that others can
 * count the same way.
 */
import { direct } from './direct';
import { depotMove, siteVisits, winterRota } from './field-work';
import { gaugeFirmware } from './gauge-firmware';
import { calibration, general, riverBoard } from './office';
import { lunches } from './soups';
import type { Conversation } from './written';

/** Ines advises another company, and has read nothing there since yesterday. */
const stations = ['Trimbak', 'Nashik', 'Niphad', 'Kopargaon', 'Paithan', 'Nanded', 'Basar', 'Dharmapuri'];
/**
 * These follow the stations and go without the "gauge-" prefix.
 */
const ghats = ['ramkund', 'east-bank', 'night-duty', 'pumps'];

/**
 * Twelve names, and the position decides the number: gauge-trimbak is 611, pumps is 622. A name
 * put in the middle moves the ones after it.
 */
export const godavariChannels = [...stations.map((name) => `gauge-${name.toLowerCase()}`), ...ghats];
export const FIRST_GODAVARI_CHANNEL = 611;

/**
 * Minutes run from 10 to 21, so they keep two digits. Unread counts go from 1 to 4, below the five
 * messages of a channel. For index 0 at two o'clock the level is 2.4 + 0 + 0.04, written as
 * "gauge-trimbak: 2.44 m, steady." by 202; odd hours are "rising" and by 201.
 */
const godavari: Conversation[] = [
  {
    with: 601,
    messages: [{ by: 201, at: '06:24', text: '@203 which gauge would you put at the new ghat?' }],
  },
  { with: 602, messages: [{ by: 201, at: '-1 10:00', text: 'The monsoon desk starts next week.' }] },
  ...godavariChannels.map((name, index) => ({
    with: FIRST_GODAVARI_CHANNEL + index,
    unread: 1 + (index % 4),
    messages: [2, 3, 4, 5, 6].map((hour) => ({
      by: hour % 2 ? 201 : 202,
      at: `0${hour}:${10 + index}`,
      text: `${name}: ${(2.4 + index / 10 + hour / 50).toFixed(2)} m, ${hour % 2 ? 'rising' : 'steady'}.`,
    })),
  })),
];

/**
 * Each `with` number has to stay unique across this list, the spread ones included.
 */
export const conversations: Conversation[] = [
  gaugeFirmware,
  siteVisits,
  riverBoard,
  general,
  depotMove,
  calibration,
  { with: 507, messages: lunches },
  winterRota,
  {
    with: 509,
    messages: [{ by: 110, at: '-25 10:00', text: 'The ficus by the window needs less water and more talk.' }],
  },
  {
    with: 510,
    messages: [
      { by: 111, at: '-80 17:30', text: 'We are second. The harbour keeps our offer until the summer.' },
    ],
  },
  ...direct,
  ...godavari,
];

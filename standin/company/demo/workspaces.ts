/** The companies one can sign in to, and the shifts that are worked there. */

/** How a company watches working time. Intervals are seconds, the break reminder is minutes. */
const TRACKING = {
  screenshot_interval: 300,
  screenshot_interval_min: null,
  screenshot_interval_max: null,
  enable_screenshot: 1,
  ss_image_quality: 60,
  enable_app_tracking: 1,
  enable_web_tracking: 1,
  tracking_frequency: 120,
  enable_brb_reminder: 1,
  brb_reminder: 5,
  enable_activity_tracking: 1,
  activity_tracking_interval: 300,
};

export type TrackingSettings = Record<keyof typeof TRACKING, number | null>;

export interface Workspace {
  id: number;
  name: string;
  /** Key of the picture in its object store. */
  logo: string | null;
  /** Its place in the object store, with the credentials that open it. */
  storage: { bucket: string; region: string; key: string; secret: string };
  tracking: TrackingSettings;
}

export interface Shift {
  id: number;
  shift_type: string;
  /** Wall times of the shift's own zone. */
  start_time: string;
  end_time: string;
  time_zone: string;
}

export const TARNFIELD = 12;
export const GODAVARI = 31;

export const workspaces = (): Workspace[] => [
  {
    id: TARNFIELD,
    name: 'Tarnfield',
    logo: null,
    storage: {
      bucket: 'tarnfield-files',
      region: 'lon1',
      key: 'TARNFIELDLOCALKEY',
      secret: 'the-gauge-at-ardle-bridge',
    },
    tracking: TRACKING,
  },
  {
    id: GODAVARI,
    name: 'Godavari Rivers',
    logo: null,
    storage: {
      bucket: 'godavari-files',
      region: 'blr1',
      key: 'GODAVARILOCALKEY',
      secret: 'two-metres-below-the-ghat',
    },
    tracking: TRACKING,
  },
];

export const LONDON: Shift = {
  id: 1,
  shift_type: 'Day shift',
  start_time: '08:30:00',
  end_time: '17:15:00',
  time_zone: 'Europe/London',
};

export const RECIFE: Shift = {
  id: 2,
  shift_type: 'Remote day shift',
  start_time: '09:00:00',
  end_time: '17:45:00',
  time_zone: 'America/Recife',
};

export const NASHIK: Shift = {
  id: 3,
  shift_type: 'Day shift',
  start_time: '09:30:00',
  end_time: '18:15:00',
  time_zone: 'Asia/Kolkata',
};

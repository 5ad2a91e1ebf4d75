/** The work activity that the desktop process reports. What came is read in the list of received requests. */
import { type Body, type EmployeeContext, type Endpoints, invalid } from '../server/endpoints';

/**
 * The shape is fixed: a space between date and time and no zone, so an ISO string with T or Z is
 * refused.
 */
const WALL_TIME = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/;

/** Takes 1 to 5 records that have all these fields, the first one being a wall time of the shift. */
function takeBatch(body: Body, list: string, [time, ...others]: [string, ...string[]]): object {
  const records = body[list];
  // A batch is taken or refused as a whole. An empty list and one of six records both end here, as
  // does a body without the list.
  if (!Array.isArray(records) || records.length < 1 || records.length > 5)
    throw invalid({ [list]: [`The ${list} field must have 1 to 5 items.`] });
  // The first bad record ends the check, so the caller hears of one error at a time, under a key
  // such as usages.0.recorded_at.
  records.forEach((record, index) => {
    // A record without its time fails here too, because the test reads undefined as text, and it
    // gets the message about the format.
    if (!WALL_TIME.test(record[time]))
      throw invalid({ [`${list}.${index}.${time}`]: [`The ${time} does not match the format Y-m-d H:i:s.`] });
    // Only undefined counts as missing. A title that is null or empty and a duration of 0 pass.
    const missing = others.find((field) => record[field] === undefined);
    if (missing) throw invalid({ [`${list}.${index}.${missing}`]: [`The ${missing} field is required.`] });
  });
  return { success: true, message: `${records.length} records saved.` };
}

export const tracking: Endpoints<EmployeeContext> = {
  'POST /application-usage': ({ body }) =>
    takeBatch(body, 'usages', ['recorded_at', 'application', 'usage_time', 'window_title', 'process_name']),

  'POST /web-tracking': ({ body }) =>
    takeBatch(body, 'browsing_data', [
      'visited_at',
      'url',
      'page_title',
      'duration',
      'user_agent',
      'ip_address',
    ]),

  'POST /screenshots/upload-screenshots-urls': ({ records, me, body }) => {
    const { screenshot_urls: keys, captured_at } = body;
    // The template turns a missing time into the text "undefined", which the pattern refuses.
    if (!Array.isArray(keys) || !WALL_TIME.test(`${captured_at}`))
      throw invalid({ screenshot_urls: ['The screenshot urls or their time are invalid.'] });
    const workspace = records.workspaces.find(({ id }) => id === me.workspace);
    // Stored files are named by bucket and key together, so a key is found only in the bucket of
    // the sender's own workspace. The upload must be finished before this request, or its key
    // counts as lost.
    const lost = keys.find((key) => !records.objects.has(`${workspace?.storage.bucket}/${key}`));
    if (lost) throw invalid({ screenshot_urls: [`There is no stored file ${lost}.`] });
    return { success: true, message: 'Screenshots saved.' };
  },
};

/** What people do with their calendars. Below `/_/as/<e-mail address>`, with their bodies; times stand in the shift's zone. */
export const calendarExamples = {
  'invite somebody':
    'POST /calendar/events {"title": "Tea", "event_type": "meeting", "start_time": "2026-03-13 15:00:00", "participant_ids": [101]}',
  'move an event': 'PUT /calendar/events/<event> {"start_time": "2026-03-13 16:00:00"}',
  'cancel a meeting': 'DELETE /meetings/<meeting>',
  'answer an invitation': 'POST /calendar/events/<event>/rsvp {"status": "accepted"}',
};

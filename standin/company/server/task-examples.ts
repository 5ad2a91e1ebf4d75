/** What people do with tasks. Below `/_/as/<e-mail address>`, with their bodies; a task goes by its id or identifier. */
export const taskExamples = {
  'give somebody a task':
    'POST /tasks/create {"title": "Dry the ropes", "project_id": 43, "member_ids": [101]}',
  'change a task': 'PUT /tasks/GF-118 {"title": "Gauge wakes up late", "task_priority": "low"}',
  'move a task': 'POST /tasks/GF-118/status {"status": "done"}',
  'assign somebody': 'POST /tasks/GF-118/members {"employee_id": 104}',
  'delete a task': 'DELETE /tasks/GF-118',
  'write about a task': 'POST /tasks/GF-118/chat/send {"message": "It woke up."}',
  'rename a project': 'PUT /projects/41 {"project_name": "Gauge 4"}',
};

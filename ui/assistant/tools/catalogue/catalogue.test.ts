/*
 * Checks the catalogue as the model sees it, without running a tool. One test ties the wording of
 * descriptions to the set of actions, the other looks at the schema that the helpers build for one
 * tool with both required and nullable arguments.
 */
import { expect, test } from 'vitest';
import { ACTION_TOOLS, ASSISTANT_TOOLS } from '.';

test('the model hears of every action that it waits for approval', () => {
  // The match is case-sensitive, so a description has to contain "The user approves" with a
  // capital T to count.
  const waits = ASSISTANT_TOOLS.filter(({ description }) => /\bThe user approves\b/.test(description));
  // Equality works both ways: an action without the phrase fails, and so does a reading tool that
  // has it. The order of the names does not matter.
  expect(new Set(waits.map(({ name }) => name))).toEqual(ACTION_TOOLS);
});

test('a schema says what may be left out and what may be null', () => {
  // The empty object lets a missing tool fail at the expectation below instead of throwing here.
  const { parameters } = ASSISTANT_TOOLS.find(({ name }) => name === 'update_project') ?? {};
  // Properties that are not named here, such as descriptions, are ignored, but arrays must match
  // in full. That is how a missing null in the enum or an extra required argument is caught.
  expect(parameters).toMatchObject({
    required: ['project_id', 'project_name'],
    properties: {
      priority: { type: ['string', 'null'], enum: ['low', 'moderate', 'high', null] },
      label_ids: { type: 'array', items: { type: 'integer' } },
    },
  });
});

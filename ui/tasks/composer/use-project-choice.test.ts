/*
 * Follows one wanted project, 43, through a list that arrives in stages.
 */
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useProjectChoice } from './use-project-choice';

test('the first task of a project goes to it, though the project comes into the list later', () => {
  const [older, other, begun] = [{ project_id: 41 }, { project_id: 42 }, { project_id: 43 }];
  const { result, rerender } = renderHook(({ projects }) => useProjectChoice(projects, 43)[0], {
    initialProps: { projects: undefined as { project_id: number }[] | undefined },
  });
  expect(result.current).toBe(43);
  rerender({ projects: [older, other] });
  // 43 is not in the list yet and two others are open, so neither is picked for the employee.
  expect(result.current).toBeUndefined();
  rerender({ projects: [older, other, begun] });
  expect(result.current).toBe(43);
});

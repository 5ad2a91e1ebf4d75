/*
 * Drives the boundaries through a child that throws on demand, and checks what takes its place,
 * what is reported and what brings it back. Each test starts with the child broken, and those
 * about recovery mend it midway through a shared flag.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { PageErrorBoundary, PartErrorBoundary, SectionErrorBoundary } from '.';

/**
 * Read anew at every drawing of Chart, so changing it shows nothing until a boundary draws its
 * children again.
 */
let broken = true;
function Chart() {
  if (broken) throw new Error('no figures');
  return <p>Chart</p>;
}

beforeEach(() => {
  broken = true;
  // React writes every failure that a boundary caught.
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

test('a failed section says so, reports it, and comes back when asked to try again', () => {
  const onError = vi.fn();
  render(
    <SectionErrorBoundary onError={onError}>
      <Chart />
    </SectionErrorBoundary>,
  );
  expect(screen.getByRole('alert').textContent).toContain('Something went wrong');
  expect(screen.queryByText('Error details')).toBeNull();
  expect(onError).toHaveBeenCalledWith(
    expect.objectContaining({ message: 'no figures' }),
    expect.objectContaining({ componentStack: expect.stringContaining('Chart') }),
  );
  fireEvent.click(screen.getByText('Try Again'));
  // Chart still throws here, so the reset is followed by a second catch and the alert is back.
  expect(screen.getByRole('alert')).toBeTruthy();
  broken = false;
  fireEvent.click(screen.getByText('Try Again'));
  expect(screen.getByText('Chart')).toBeTruthy();
});

test('the details of a section name the components, those of the page the message alone', () => {
  render(
    <>
      <SectionErrorBoundary showDetails>
        <Chart />
      </SectionErrorBoundary>
      <PageErrorBoundary showDetails>
        <Chart />
      </PageErrorBoundary>
    </>,
  );
  const [ofSection, ofPage] = [...document.querySelectorAll('details pre')].map((text) => text.textContent);
  // The stack begins with a line break of its own, and the dot does not cross lines, so Chart must
  // stand in the stack's first line.
  expect(ofSection).toMatch(/^no figures\n\nComponent Stack:\n.*Chart/);
  expect(ofPage).toBe('no figures');
});

test('one of many says that it failed, until there is something else to show', () => {
  const list = (text: string) => (
    <>
      <p>Before</p>
      <PartErrorBoundary what="message" of={text}>
        <Chart />
      </PartErrorBoundary>
    </>
  );
  const { rerender } = render(list('one'));
  expect(document.body.textContent).toBe('BeforeThis message could not be shown');
  broken = false;
  // Chart would work by now, but the boundary compares only the value of `of`: 'one' to 'one' is
  // no change, while 'two' below resets it.
  rerender(list('one'));
  expect(document.body.textContent).toContain('could not be shown');
  rerender(list('two'));
  expect(document.body.textContent).toBe('BeforeChart');
});

test('a fallback of its own takes the place of the built-in one', () => {
  render(
    <PageErrorBoundary fallback={<p>Closed for today</p>}>
      <Chart />
    </PageErrorBoundary>,
  );
  expect(document.body.textContent).toBe('Closed for today');
});

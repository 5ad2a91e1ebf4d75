import { beforeEach, expect, it, vi } from 'vitest';
import { serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { invoiceApi } from '../invoicing/client';
import { fetchSummaries, fetchTimesheetMonth } from '../timesheet/client';
import { attendanceApi } from './client';

const logged = vi.spyOn(console, 'error').mockReturnValue();
beforeEach(() => {
  logged.mockClear();
  vi.spyOn(toast, 'error').mockImplementation(() => {});
});

const data = (given: unknown) => ({ success: true, data: given });
const status = (given: unknown) => ({ status: true, data: given });
const WORKING = { is_checkedout: false, is_break: false };

const requests: Record<string, () => Promise<unknown>> = {
  '/current-summary': () => attendanceApi.getCurrentSummary(),
  '/get-today-summary': () => attendanceApi.getTodaySummary(),
  '/attendance-overview': () => attendanceApi.getAttendanceOverview(),
  '/get-weekly-report': () => attendanceApi.getWeeklyReport(),
  '/weekly-performance': () => attendanceApi.getWeeklyPerformance(),
  '/productivity-status': () => attendanceApi.getProductivityStatus(),
  '/top-performers': () => attendanceApi.getTopPerformers(),
  '/announcements': () => attendanceApi.getAnnouncements(),
  '/get-yearly-summary': () => fetchTimesheetMonth(3, 2026),
  '/get-summaries': () => fetchSummaries(),
  '/billing-invoices': () => invoiceApi.getInvoices({ page: 1 }),
  '/billing-invoices/stats': () => invoiceApi.getStats(),
  '/billing-invoices/projects': () => invoiceApi.getProjects(),
  '/billing-invoices/project-time/41': () => invoiceApi.getProjectTime(41),
  '/billing-invoices/7': () => invoiceApi.getInvoice(7),
};

it.each<[path: string, answer: unknown, read: unknown]>([
  ['/current-summary', data(WORKING), { ...WORKING, current_status: 'Working' }],
  [
    '/current-summary',
    data({ ...WORKING, is_break: true, current_status: 'Working' }),
    { ...WORKING, is_break: true, current_status: 'On Break' },
  ],
  [
    '/current-summary',
    data({ is_checkedout: true, is_break: true }),
    { is_checkedout: true, is_break: true, current_status: 'Not Checked In' },
  ],
  ['/current-summary', data(null), undefined],
  ['/current-summary', data({}), undefined],
  ['/current-summary', { success: false, message: 'No attendance today' }, null],
  ['/current-summary', { status: false }, null],
  ['/get-today-summary', data({ summary_text: '<p>Done</p>' }), '<p>Done</p>'],
  ['/get-today-summary', data({ summary_text: '' }), undefined],
  ['/get-today-summary', data(null), undefined],
  ['/get-today-summary', { success: false }, undefined],
  ['/attendance-overview', data({ present_percentage: '84.5' }), { present_percentage: '84.5' }],
  [
    '/productivity-status',
    data({
      chart_data: [{ day: 'Monday', current_week: null }],
      current_week: null,
      last_week: { average: 70 },
    }),
    { chart_data: [{ day: 'Monday' }], current_week: {}, last_week: { average: 70 } },
  ],
  ['/productivity-status', data({ chart_data: null }), { chart_data: [], current_week: {}, last_week: {} }],
  [
    '/productivity-status',
    data({ productivity: 'Steady', score: 79 }),
    { chart_data: [], current_week: {}, last_week: {}, status: 'Steady', score: 79 },
  ],
  ['/get-weekly-report', { days: [], total_worked: '0h 0m' }, { days: [], total_worked: '0h 0m' }],
  ['/get-weekly-report', data({ days: [], total_worked: '0h 0m' }), { days: [], total_worked: '0h 0m' }],
  ['/weekly-performance', data([{ date: '2026-03-02' }]), [{ date: '2026-03-02' }]],
  [
    '/top-performers',
    status({ top_performer: { employee_id: '104', name: 'Owen', productivity_percentage: '91.4' } }),
    { performer: { id: 104, name: 'Owen', score: 91.4 } },
  ],
  [
    '/top-performers',
    status({ top_performer: { id: 3, employee_id: 9, performance_score: 88, productivity_percentage: 1 } }),
    { performer: { id: 3, score: 88 } },
  ],
  ['/top-performers', status({ top_performer: null }), {}],
  ['/announcements', status({ data: [{ id: '5' }], current_page: 1, last_page: 1 }), [{ id: 5 }]],
  ['/announcements', status({ announcements: [{ id: 5 }] }), [{ id: 5 }]],
  ['/announcements', status([{ id: 5 }]), [{ id: 5 }]],
  ['/announcements', { announcements: [{ id: 5 }] }, [{ id: 5 }]],
  ['/announcements', status(null), []],
  ['/get-yearly-summary', { 2026: { March: { week1: null } } }, { 2026: { March: {} } }],
  ['/get-yearly-summary', [], {}],
  ['/get-summaries', data([{ id: 1 }]), [{ id: 1 }]],
  [
    '/billing-invoices',
    data({ data: [{ id: 7, status: null }], current_page: '2', last_page: '3', links: [] }),
    { data: [{ id: 7 }], current_page: 2, last_page: 3 },
  ],
  ['/billing-invoices/stats', data({ total: 2, total_earned: '68.5' }), { total: 2, total_earned: '68.5' }],
  ['/billing-invoices/projects', data([{ id: 41, title: 'River' }]), [{ id: 41, title: 'River' }]],
  [
    '/billing-invoices/project-time/41',
    data({ tasks: [{ id: 9, hours: '1.5' }] }),
    [{ id: 9, hours: '1.5' }],
  ],
  ['/billing-invoices/7', data({ id: 7, invoice_number: 'INV-7' }), { id: 7, invoice_number: 'INV-7' }],
])('reads %s answered with %j', async (path, answer, read) => {
  serve({ [path]: answer });
  expect(await requests[path]?.()).toEqual(read);
});

it.each(Object.keys(requests))(
  'fails where %s is answered in a form that nobody knows, and names it in the log',
  async (path) => {
    serve({ [path]: { success: true, data: { rows: [{ private: 'Secret' }] } } });
    await expect(requests[path]?.()).rejects.toMatchObject({ name: 'UnexpectedForm' });
    const lines = JSON.stringify(logged.mock.calls);
    expect(lines).toContain('rows: list of 1');
    expect(lines).not.toContain('Secret');
  },
);

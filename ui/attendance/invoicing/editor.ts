import { confirmDialog } from '../../core/controls';
import { inThisWorkspace, StaleAnswer } from '../../core/data/workspace';
import { apiErrorText, beforeReplacing, RequestError } from '../../core/request';
import { toast } from '../../core/toast';
import { orWriteOn } from '../../core/window/leaving';
import { readInvoicingCache, writeInvoicingCache } from './cache';
import { invoiceApi } from './client';
import { beginForm, isChanged, isSameForm, type KeptInvoice, type SentInvoice } from './draft';
import {
  emptyInvoiceForm,
  type InvoiceForm,
  invoiceFault,
  invoiceFormOf,
  invoiceInputOf,
  isSentInvoice,
  linesOfTasks,
} from './form';
import { reloadInvoiceList } from './list';
import { mergeForms } from './merge';
import type { Invoice } from './records';
import type { InvoicingStore } from './state';

/** The server's latest invoices. */
const latestInvoices = async (): Promise<Invoice[]> => (await invoiceApi.getInvoices({ page: 1 })).data;

/** A new invoice that the server took although its answer was lost. */
const findSent = async ({ form, after }: SentInvoice): Promise<Invoice | undefined> =>
  (await latestInvoices()).find((invoice) => invoice.id > after && isSentInvoice(invoice, form));

/** Whether the server has said that it did not take the invoice. */
const isRefusal = (error: unknown): boolean => error instanceof RequestError && error.status < 500;

/** Writing a new invoice and changing one. */
export function editorActions({ getState, setState, subscribe }: InvoicingStore, kept: KeptInvoice) {
  /** Counts the editors opened and left: what a former one has still under way no longer touches the form. */
  let editor = 0;
  let latestFill = 0;
  /** Ends with the answer to what is being sent. */
  let answered: Promise<void> = Promise.resolve();

  subscribe((now, before) => {
    if (now.view === 'create' && (now.form !== before.form || now.sent !== before.sent)) kept.keep(now);
  });

  async function loadProjects(isNew: boolean): Promise<void> {
    const cached = readInvoicingCache('projects');
    if (cached) setState({ projects: cached.data });
    try {
      const data = await inThisWorkspace(invoiceApi.getProjects());
      writeInvoicingCache('projects', data);
      setState({ projects: data });
    } catch (error) {
      if (isNew && !cached && !(error instanceof StaleAnswer)) toast.error('Failed to load projects');
    }
  }

  /** Makes a line of each finished task of the project, unless there are lines by then. */
  async function fillFromProject(projectId: number | null): Promise<void> {
    const fill = ++latestFill;
    setState({ projectTimeLoading: projectId !== null });
    if (projectId === null) return;
    try {
      const tasks = await inThisWorkspace(invoiceApi.getProjectTime(projectId));
      const { form } = getState();
      if (fill === latestFill && form.items.length === 0)
        setState({ form: { ...form, items: linesOfTasks(tasks, form.hourly_rate) } });
    } catch {
      if (fill === latestFill) toast.error('Failed to load project tasks');
    } finally {
      if (fill === latestFill) setState({ projectTimeLoading: false });
    }
  }

  function show(editingInvoice: Invoice | null): void {
    editor++;
    const { form, sent } = kept.read(editingInvoice) ?? { form: beginForm(editingInvoice), sent: null };
    setState({ view: 'create', form, fault: undefined, editingInvoice, sent, saving: false });
    void fillFromProject(form.project_id);
    void loadProjects(editingInvoice === null);
  }

  function returnToInvoiceList(): void {
    editor++;
    setState({
      view: 'list',
      form: emptyInvoiceForm(),
      editingInvoice: null,
      sent: null,
      saving: false,
    });
    void fillFromProject(null);
  }

  /** Back to the list, unless something would be lost and the employee would rather go on with it. */
  async function leaveEditor(): Promise<void> {
    if (getState().saving) await answered;
    const { view, editingInvoice } = getState();
    if (view !== 'create') return;
    const question = {
      ...(editingInvoice
        ? { title: 'Discard your changes?', text: 'The invoice stays as it was.' }
        : { title: 'Discard this invoice?', text: 'What you have written is not sent yet.' }),
      action: 'Discard',
      danger: true,
    };
    if (isChanged(getState()) && !(await orWriteOn(confirmDialog(question)))) return;
    kept.forget();
    returnToInvoiceList();
  }

  /** The server's form with what was written here since `form` was sent. */
  function withLatest(whole: InvoiceForm, form: InvoiceForm): InvoiceForm {
    const since = Object.entries(getState().form).filter(
      ([name, value]) => value !== Reflect.get(form, name),
    );
    return { ...whole, ...Object.fromEntries(since) };
  }

  /** An invoice may be changed on another device while it is edited here: nothing of that is replaced unseen. */
  async function withOthers(form: InvoiceForm, invoice: Invoice): Promise<InvoiceForm> {
    const opened = editor;
    const there = await beforeReplacing(invoiceApi.getInvoice(invoice.id));
    if (!there) return form;
    const merged = mergeForms(form, invoiceFormOf(invoice), invoiceFormOf(there));
    if (merged.replaced.length === 0) return merged.form;
    const text = `Changed elsewhere meanwhile to “${merged.replaced.join('”, “')}”. Submit again to replace it.`;
    if (opened === editor)
      setState({ editingInvoice: there, form: withLatest(merged.form, form), fault: { text, stays: true } });
    throw new Error('This invoice was changed elsewhere meanwhile.');
  }

  /**
   * Nobody is billed twice: where no answer came, the server is asked what it has before anything is sent again. Returns the
   * form as the server has it.
   */
  async function send(form: InvoiceForm): Promise<InvoiceForm> {
    const opened = editor;
    const { editingInvoice, sent } = getState();
    const there = editingInvoice ?? (sent && (await findSent(sent)));
    if (there) {
      const whole = editingInvoice ? await withOthers(form, editingInvoice) : form;
      await invoiceApi.updateInvoice(there.id, invoiceInputOf(whole));
      return whole;
    }
    const now = { form, after: Math.max(0, ...(await latestInvoices()).map(({ id }) => id)) };
    const keepSent = (sent: SentInvoice | null) => opened === editor && setState({ sent });
    // Before the answer, for the window may be closed by then.
    keepSent(now);
    try {
      await invoiceApi.createInvoice(invoiceInputOf(form));
    } catch (error) {
      if (isRefusal(error)) keepSent(null);
      else if (await findSent(now).catch(() => undefined)) return form;
      throw error;
    }
    return form;
  }

  /** Whoever has written on while it was sent changes the invoice that the server has by now. */
  async function goOn(form: InvoiceForm, whole: InvoiceForm): Promise<void> {
    const opened = editor;
    const { editingInvoice, sent } = getState();
    const find = async () => editingInvoice ?? (sent && (await findSent(sent)));
    const there = await find()
      .then((invoice) => invoice && invoiceApi.getInvoice(invoice.id))
      .catch(() => undefined);
    if (opened !== editor) return;
    const change = there && { form: withLatest(whole, form), editingInvoice: there, sent: null };
    setState({ ...change, saving: false });
  }

  async function save(form: InvoiceForm, isNew: boolean): Promise<void> {
    const opened = editor;
    setState({ saving: true });
    try {
      const whole = await send(form);
      toast.success(isNew ? 'Invoice submitted to company' : 'Invoice updated');
      if (opened === editor && !isSameForm(getState().form, form)) await goOn(form, whole);
      else if (opened === editor) {
        kept.forget();
        returnToInvoiceList();
      }
      reloadInvoiceList();
    } catch (error) {
      toast.error('Error', apiErrorText(error, 'Failed to save invoice'));
      if (opened === editor) setState({ saving: false });
    }
  }

  function changeInvoiceForm(changes: Partial<InvoiceForm>): void {
    const { form, fault } = getState();
    setState({ form: { ...form, ...changes }, fault: fault?.stays ? fault : undefined });
  }

  return {
    openInvoiceCreate: () => show(null),
    openInvoiceEdit: (invoice: Invoice) => show(invoice),
    returnToInvoiceList,
    leaveEditor,

    /** Brings what an editor needs that was open from the start. */
    resumeEditor(): void {
      if (getState().view === 'create') void loadProjects(false);
    },

    changeInvoiceForm,

    /** The button stands close to the fields: what was written there can be had back. */
    removeLine(index: number): void {
      const opened = editor;
      const { items } = getState().form;
      const [line] = items.slice(index, index + 1);
      changeInvoiceForm({ items: items.toSpliced(index, 1) });
      if (!line?.description.trim()) return;
      toast.undo('Line removed', line.description, () => {
        if (opened === editor) changeInvoiceForm({ items: getState().form.items.toSpliced(index, 0, line) });
      });
    },

    chooseProject(project_id: number | null): void {
      setState({ form: { ...getState().form, project_id } });
      void fillFromProject(project_id);
    },

    async saveInvoice(): Promise<void> {
      const { form, editingInvoice, saving } = getState();
      if (saving) return;
      const fault = invoiceFault(form);
      setState({ fault });
      if (fault) return;
      answered = save(form, editingInvoice === null);
      await answered;
    },
  };
}

import type { FormCase } from 'core/module/task/form/FormCase';
import type { JobCase } from 'core/module/task/job/JobCase';
import type { Model } from 'core/utils/model/Model';
import type { KeyOrText } from 'core/utils/translation/translate';

/**
 * The form on the screen, and what becomes of its entries: they belong to a job, or to the incident that is being
 * recorded. Every change is on the phone at once, so that a killed app comes back to it.
 */
export interface OpenForm {
  formCase?: FormCase;
  /** What the form is filled in for. */
  readonly subject?: { name?: string; description?: string };
  /** How many screens are done with when the form is submitted. */
  readonly stepsBack: number;
  /** An earlier one can be taken as a template. */
  readonly canTakeOver?: boolean;
  /** Entered in a session that was not restored. */
  readonly isDraft?: boolean;

  /** From the parameters of the screen; after a restart from what was stored. */
  open(params: object, isRestored: boolean): void;
  /**
   * For one that comes back after a kill, with the session or as a draft: whether the queue had it already, though it was
   * not off the screen yet. Resolves with what the user is to read then.
   */
  findSent?(): Promise<KeyOrText | undefined>;
  /** Persists an entry that the user has changed. */
  update(changed: Model): void;
  listEarlier?(canceller: PromiseLike<unknown>): Promise<JobCase[]>;
  takeOver?(template: FormCase): void;
  /** Resolves with what the user is to read, once the queue has the entries; on a full phone he was told already. */
  submit(): Promise<KeyOrText | undefined>;
  /** The same for a form that can be gone on with later. */
  pause?(): Promise<KeyOrText | undefined>;
  discard(): void;
  /** When more would go than the form, whoever is led away from it is asked about that in place of the form. */
  mayLeave?(): Promise<boolean>;
  /** Keeps the entries when the user is led away, whatever leads him. */
  keep?(): void;
  /** The screen is left. */
  close(): void;
}

import type { Model } from 'core/utils/model/Model';

/** Any data class; each one names the type of its parameters itself. */
export type ModelClass = new (parameters?: never, serialized?: boolean) => Model;

const classes = new Map<string, ModelClass>();

/** Makes data classes known by name: `registerModels({ User, Zone })`. The build renames the classes themselves. */
export function registerModels(record: Record<string, ModelClass>): void {
  for (const [name, model] of Object.entries(record)) classes.set(name, model);
}

export function modelClass(name: string): ModelClass | undefined {
  return classes.get(name);
}

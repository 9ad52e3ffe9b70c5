/**
 * Steps that create the services that run from the start and register their hook handlers. The order decides which
 * handler of a hook runs first: the core's steps, then alarms, event poll, post-login set-up, then the other features
 * by folder name, then what must come last.
 */
export const startupSteps: (() => void)[] = [];

/** Steps that run before any service exists, in this order. */
export const configurationSteps: (() => void)[] = [];

import { Provider } from '@angular/core';

/** Ties each token that the utils ask for to the class that answers. */
export const serviceTokens: Provider[] = [];

/*
 * Answers a request for the languages with the company's own list, unchanged.
 */
import type { Route } from 'server/http/Route';

export const languageRoutes: Route[] = [
  { method: 'GET', path: 'client/languages', handle: ({ company }) => company.languages },
];

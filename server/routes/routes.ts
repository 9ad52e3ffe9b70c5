import type { Route } from 'server/http/Route';
import { caseRoutes } from 'server/routes/cases';
import { checkpointRoutes } from 'server/routes/checkpoints';
import { deviceRoutes } from 'server/routes/device';
import { feedbackRoutes } from 'server/routes/feedback';
import { incidentRoutes } from 'server/routes/incidents';
import { languageRoutes } from 'server/routes/languages';
import { loginRoutes } from 'server/routes/login';
import { memoRoutes } from 'server/routes/memos';
import { notificationRoutes } from 'server/routes/notifications';
import { shiftRoutes } from 'server/routes/shifts';
import { siteTimeRoutes } from 'server/routes/siteTime';
import { tourCaseRoutes } from 'server/routes/tourCases';
import { tourRoutes } from 'server/routes/tours';
import { userRoutes } from 'server/routes/users';
import { workTimeRoutes } from 'server/routes/workTime';
import { zoneRoutes } from 'server/routes/zones';

/** Every feature adds its routes here. */
export const routes: Route[] = [
  ...loginRoutes,
  ...userRoutes,
  ...deviceRoutes,
  ...notificationRoutes,
  ...languageRoutes,
  ...feedbackRoutes,
  ...zoneRoutes,
  ...checkpointRoutes,
  ...tourCaseRoutes,
  ...tourRoutes,
  ...incidentRoutes,
  ...memoRoutes,
  ...caseRoutes,
  ...shiftRoutes,
  ...workTimeRoutes,
  ...siteTimeRoutes,
];

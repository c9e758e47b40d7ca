/** Every address that the server answers at, one module a family. */
import { desktopRoutes } from '../desktop/routes';
import type { Route } from './http';
import { aboutRoutes } from './routes/about';
import { accountRoutes } from './routes/account';
import { browserSignInRoutes } from './routes/browserSignIn';
import { faultRoutes } from './routes/faults';
import { keyValueRoutes } from './routes/keyValues';
import { machineRoutes } from './routes/machines';
import { peopleRoutes } from './routes/people';
import { signInRoutes } from './routes/signIn';
import { telemetryRoutes } from './routes/telemetry';
import type { Services } from './services';

export function allRoutes(services: Services): Route[] {
  return [
    ...aboutRoutes,
    ...signInRoutes(services),
    ...browserSignInRoutes(services),
    ...accountRoutes(services),
    ...keyValueRoutes(services),
    ...machineRoutes(services),
    ...peopleRoutes,
    ...telemetryRoutes(services),
    ...faultRoutes(services),
    ...desktopRoutes(services),
  ];
}

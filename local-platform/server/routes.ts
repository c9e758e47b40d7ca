/** All routes of the server, with a module for each family. */
import { desktopRoutes } from '../desktop/routes';
import type { Route } from './http';
import { aboutRoutes } from './routes/about';
import { accountRoutes } from './routes/account';
import { browserSignInRoutes } from './routes/browserSignIn';
import { clientConfigRoutes } from './routes/clientConfig';
import { companionRoutes } from './routes/companions';
import { connectComputerRoutes } from './routes/connectComputer';
import { connectionRoutes } from './routes/connections';
import { deviceSignInRoutes } from './routes/deviceSignIn';
import { faultRoutes } from './routes/faults';
import { fileRoutes } from './routes/files';
import { hostedMachineRoutes } from './routes/hostedMachines';
import { keyValueRoutes } from './routes/keyValues';
import { machineRoutes } from './routes/machines';
import { organisationRoutes } from './routes/organisation';
import { pageRoutes } from './routes/pages';
import { paymentRoutes } from './routes/payments';
import { peopleRoutes } from './routes/people';
import { pluginRoutes } from './routes/plugins';
import { roomRoutes } from './routes/rooms';
import { signInRoutes } from './routes/signIn';
import { telemetryRoutes } from './routes/telemetry';
import { vendorRoutes } from './routes/vendor';
import { voiceRoutes } from './routes/voice';
import type { Services } from './services';

/**
 * Builds the server's route table by joining the lists of the family modules into one flat array.
 * Families that need shared objects are factories that take the services and close over them,
 * while the others are constant arrays and are spread as they are. The relay brings a single ready
 * route, so it is the one entry without a spread.
 */
export function allRoutes(services: Services): Route[] {
  // Some factories create their own state when they are called, such as the sign-in codes, the
  // WeChat tickets and the device requests. A second call of this function would therefore give
  // routes that don't know the codes handed out by the first, so a running server needs to keep
  // using one result.
  return [
    ...aboutRoutes,
    ...pluginRoutes,
    ...pageRoutes,
    ...clientConfigRoutes(services),
    ...signInRoutes(services),
    ...browserSignInRoutes(services),
    ...deviceSignInRoutes(services),
    ...connectComputerRoutes(services),
    ...companionRoutes(services),
    ...accountRoutes(services),
    ...connectionRoutes(services),
    ...paymentRoutes(services),
    ...organisationRoutes(services),
    ...keyValueRoutes(services),
    ...machineRoutes(services),
    ...hostedMachineRoutes(services),
    services.relay.route,
    ...fileRoutes(services),
    ...peopleRoutes(services),
    ...roomRoutes,
    ...telemetryRoutes(services),
    ...voiceRoutes,
    ...vendorRoutes(),
    ...faultRoutes(services),
    ...desktopRoutes(services),
  ];
}

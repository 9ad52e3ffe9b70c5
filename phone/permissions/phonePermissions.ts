/*
 * Creates the one instance whose states and listeners all importers share.
 */
import { Permissions } from 'phone/permissions/Permissions';

export const permissions = new Permissions();

/*
 * Offers phones a set of scripts and a package over HTTP, and can spoil, cut off or stall the
 * download of a file. What it offers is read from the one Releases object at each request, so
 * whatever a post to /dev/updates publishes shows in the next answer.
 */
import type { FastifyInstance, FastifyReply } from 'fastify';
import type { Releases } from 'server/updates/Releases';

const SETS = '/update/auto-update';
const PACKAGES = '/update/apk-update';

/** The update server of a deployment, and a page on which people publish what it offers. */
export function updateServer(app: FastifyInstance, releases: Releases): void {
  app.get(`${SETS}/manifest.json`, () => {
    releases.asked++;
    return releases.manifest;
  });
  app.get<{ Params: { '*': string } }>(`${SETS}/*`, ({ params }, reply) => {
    const filename = params['*'].replace(/\.zip$/, '');
    const archive = releases.archive(filename);
    if (!archive) return reply.status(404).send();
    const fault = releases.faults.get(filename);
    // Releases.archive has already spoilt the content of a damaged file, so that archive goes out
    // whole.
    if (!fault || fault === 'damaged') return reply.send(archive);
    // After the first half, cutOff closes the connection, while stalled leaves it open and sends
    // nothing more.
    return sendHalf(reply, archive, () => fault === 'cutOff' && reply.raw.destroy());
  });

  app.get(`${PACKAGES}/Quillmaren.json`, () => {
    const { version, minVersion } = releases.package;
    return { app: { version: { name: version } }, minVersion };
  });
  app.get(`${PACKAGES}/Quillmaren.zip`, (_, reply) => reply.send(releases.packageArchive));
  app.get(`${PACKAGES}/archive/version.json`, () => ({ version: releases.package.version }));
  app.get(`${PACKAGES}/archive/package.zip`, (_, reply) => reply.send(releases.packageArchive));

  app.post<{ Body: Publication }>('/dev/updates', { schema: { body: publicationSchema } }, ({ body }) => {
    const { scripts, packageVersion, minVersion } = body;
    // Releases.publish starts from the built file each time, so the remarks of earlier
    // publications do not pile up.
    if (scripts) releases.publish(scripts, { 'assets/js/app.js': (script) => `${script}\n// ${scripts}\n` });
    if (packageVersion) releases.newPackage = { version: packageVersion, minVersion };
    return body;
  });
}

interface Publication {
  /** Of a new set of scripts, which differs from the built one by a remark. */
  scripts?: string;
  packageVersion?: string;
  minVersion?: string;
}

/**
 * With digits and dots alone, as in 1.2.3, the value cannot leave the one-line remark that is put
 * into the script.
 */
const version = { type: 'string', pattern: '^\\d+\\.\\d+\\.\\d+$' };
const publicationSchema = {
  type: 'object',
  additionalProperties: false,
  minProperties: 1,
  properties: { scripts: version, packageVersion: version, minVersion: version },
};

function sendHalf(reply: FastifyReply, content: Buffer, then: () => void): FastifyReply {
  reply.hijack();
  // Announces the full length although half of it follows, so that the phone can tell that bytes
  // are missing.
  reply.raw.writeHead(200, { 'Content-Length': content.length });
  // An odd length is rounded down: of 101 bytes, 50 are sent.
  reply.raw.write(content.subarray(0, content.length / 2), then);
  return reply;
}

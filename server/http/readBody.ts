/*
 * Sets up how Fastify parses bodies, then gives `Call` the same shape for JSON and uploads: a
 * record of fields and a list of files. `acceptBodies` must run before requests come in.
 */
import multipart from '@fastify/multipart';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isRecord } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Upload } from 'server/http/Upload';

/** Pictures come as files, and signatures inside the JSON. */
const MAX_BYTES = 50 * 1024 * 1024;

/** Bodies are uploads, or JSON whatever their type says; an empty one is an empty record. */
export async function acceptBodies(app: FastifyInstance): Promise<void> {
  // The built-in parsers would otherwise take their own types ahead of `*`.
  app.removeAllContentTypeParsers();
  app.addContentTypeParser('*', { parseAs: 'string', bodyLimit: MAX_BYTES }, (_request, text, done) => {
    try {
      done(null, text ? JSON.parse(String(text)) : {});
    } catch {
      done(new Refusal('INVALID_REQUEST', 'The body is no JSON'));
    }
  });
  await app.register(multipart, { limits: { fileSize: MAX_BYTES, fieldSize: MAX_BYTES } });
}

export async function readBody(request: FastifyRequest): Promise<{ body: Record<string, unknown>; files: Upload[] }> {
  // JSON that is no record, such as a list, counts as empty, as does a missing body.
  if (!request.isMultipart()) return { body: isRecord(request.body) ? request.body : {}, files: [] };
  const body: Record<string, unknown> = {};
  const files: Upload[] = [];
  for await (const part of request.parts()) {
    if (part.type === 'file') {
      // Each file is read fully before the next part is asked for, as the parts share one stream.
      const content = await part.toBuffer();
      files.push({ field: part.fieldname, name: part.filename, type: part.mimetype, content });
    } else {
      body[part.fieldname] = part.value;
    }
  }
  return { body, files };
}

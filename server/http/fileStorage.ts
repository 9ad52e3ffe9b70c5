import type { FastifyInstance } from 'fastify';
import type { DevServer } from 'server/DevServer';

const PATH = '/storage/';

/** Where the attachments of cases lie: outside of the API, for whoever has the link. */
export function fileStorage(app: FastifyInstance, server: DevServer): void {
  app.get<{ Params: { id: string } }>(`${PATH}:id`, ({ params, headers }, reply) => {
    const file = server.company.files.find(({ id }) => id === Number(params.id));
    // Such places refuse requests with a token that is not theirs.
    if (!file || headers.authorization) return reply.code(file ? 400 : 404).send();
    return reply.header('Access-Control-Allow-Origin', '*').type('application/octet-stream').send(file.content);
  });
}

export function storageLink(origin: string, id: number): string {
  return `${origin}${PATH}${id}`;
}

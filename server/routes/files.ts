import { byId } from 'server/company/Company';
import type { CompanyFile } from 'server/company/files';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { storageLink } from 'server/http/fileStorage';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { memoOf } from 'server/routes/memos';

export const fileRoutes: Route[] = [
  { method: 'GET', path: 'files', permission: 'app.files', handle: listOwn },
  { method: 'GET', path: 'file/:fileId', permission: 'app.files', handle: load },
  {
    method: 'GET',
    path: 'memo/:memoId/files',
    permission: 'app.memos',
    handle: (call) => ofMemo(call).map(fileRecord),
  },
  {
    method: 'GET',
    path: 'memo/:memoId/file/:fileId',
    permission: 'app.memos',
    handle: (call) => byId(ofMemo(call), call.id('fileId')).content,
  },
];

export function fileRecord({ id, name, file_name, description, content }: CompanyFile) {
  return { id, name, file_name, description, file_size: content.length };
}

/** What people have added to a case, a job or an absence. */
export function attachmentRecords({ company, origin }: Call, isHere: (file: CompanyFile) => boolean) {
  return company.files.filter(isHere).map((file) => {
    const { name: filename, ...record } = fileRecord(file);
    return { ...record, filename, url: storageLink(origin, file.id) };
  });
}

export function attach({ company, files }: Call, owner: Pick<CompanyFile, 'caseId' | 'caseJobId' | 'absenceId'>): null {
  const { name, content } = Fields.needed('file', files.at(0));
  company.files.push({ ...owner, id: company.createId(), name, file_name: name, description: '', content });
  return null;
}

function isForEverybody({ zoneId, memoId, caseId, caseJobId, absenceId }: CompanyFile): boolean {
  return !(zoneId ?? memoId ?? caseId ?? caseJobId ?? absenceId);
}

function listOwn({ company }: Call) {
  return { files: company.files.filter(isForEverybody).map(fileRecord) };
}

function load(call: Call): Buffer {
  const file = byId(call.company.files, call.id('fileId'));
  const isOfSite = file.zoneId !== undefined && call.user.zoneIds.includes(file.zoneId);
  if (!isOfSite && !isForEverybody(file)) throw new Refusal('NOT_ALLOWED');
  return file.content;
}

function ofMemo(call: Call): CompanyFile[] {
  const memo = memoOf(call);
  return call.company.files.filter(({ memoId }) => memoId === memo.id);
}

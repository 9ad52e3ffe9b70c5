import { byId, type Company } from 'server/company/Company';
import { SUPERVISOR_ID } from 'server/company/users';

/** The office agrees to the first swap that a colleague wants to take over: the shift changes hands. */
export function approveSwap(company: Company): { id?: number } {
  for (const request of company.swapRequests) {
    const takerId = request.toUserId ?? request.applicantIds.at(0);
    if (request.status !== 'PENDING' || takerId === undefined) continue;
    const shiftCase = byId(company.shiftCases, request.shiftCaseId);
    shiftCase.userIds = shiftCase.userIds.map((id) => (id === request.userId ? takerId : id));
    Object.assign(request, { status: 'ACCEPTED', editorId: SUPERVISOR_ID });
    return { id: request.id };
  }
  return {};
}

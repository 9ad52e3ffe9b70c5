import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { QueryFilterOp } from 'core/utils/storage/database/adapter/QueryFilterOp';
import { columnName } from 'core/utils/storage/database/adapter/columnName';

type Scalar = string | number | boolean;

/** A value to equal, or one operator with its operand. */
export type QueryCondition = Scalar | { [Operator in QueryFilterOp]?: Scalar | readonly Scalar[] } | null | undefined;

export interface QueryClause {
  /** Empty, or beginning with a blank. */
  text: string;
  values: string[];
}

const LISTS: Partial<Record<string, string>> = {
  [QueryFilterOp.IN]: 'IN',
  [QueryFilterOp.NOT_IN]: 'NOT IN',
};

const COMPARISONS: Partial<Record<string, string>> = {
  [QueryFilterOp.GTE]: '>=',
  [QueryFilterOp.LTE]: '<=',
  [QueryFilterOp.LIKE]: 'LIKE',
  [QueryFilterOp.NOT]: '!=',
};

/**
 * Which records, in which order and how many. The fields are `hash`, `date` and the names of the store's indexes:
 *
 *     new QueryFilter({ where: { reqId: '7' }, orderBy: { date: true }, limit: 10 })
 */
export class QueryFilter extends Model {
  where?: Record<string, QueryCondition> = undefined;
  /** One field: true for descending, false for ascending. */
  orderBy?: Record<string, boolean> = undefined;
  limit?: number = undefined;

  constructor(parameters?: Partial<Pick<QueryFilter, 'where' | 'orderBy' | 'limit'>>, serialized?: boolean) {
    super(SerializerMapping.QueryFilter);
    this.construct(parameters, serialized);
  }

  build(): QueryClause {
    const conditions = Object.entries(this.where ?? {}).flatMap(([field, condition]) => {
      const written = writeCondition(columnName(field), condition);
      return written ? [written] : [];
    });
    const where = conditions.length ? ` WHERE ${conditions.map(({ text }) => text).join(' AND ')}` : '';
    return {
      text: where + this.writeOrder() + (this.limit ? ` LIMIT ${Number(this.limit)}` : ''),
      values: conditions.flatMap(({ values }) => values),
    };
  }

  /** Whether every condition has its value; `build` leaves the others out. */
  isComplete(): boolean {
    return Object.entries(this.where ?? {}).every(([field, condition]) => writeCondition(field, condition));
  }

  private writeOrder(): string {
    const [order] = Object.entries(this.orderBy ?? {});
    return order ? ` ORDER BY ${order[0]} ${order[1] ? 'DESC' : 'ASC'}` : '';
  }
}

/** Values are bound as texts, because the columns hold texts. A condition without a value adds nothing. */
function writeCondition(column: string, condition: QueryCondition): QueryClause | undefined {
  if (condition === null || condition === undefined) return undefined;
  if (typeof condition !== 'object') return { text: `${column} = ?`, values: [String(condition)] };

  const [first] = Object.entries(condition);
  if (!first) return undefined;
  const [operator, operand] = first;
  const list = LISTS[operator];
  if (list && Array.isArray(operand)) {
    return { text: `${column} ${list} ( ${operand.map(() => '?').join(', ')} )`, values: operand.map(String) };
  }
  const comparison = COMPARISONS[operator];
  if (!comparison || operand === null || operand === undefined) return undefined;
  return { text: `${column} ${comparison} ?`, values: [String(operand)] };
}
